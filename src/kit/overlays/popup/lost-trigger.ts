import { inNextTask } from '#kit/core/state/later.ts'
import type { PopupInternal } from './popup-internal.ts'

/**
 * Closes a popup that is open only while the pointer or the keyboard's focus is on its trigger when that trigger
 * disappears: no event tells that they have left it. The closed popup is then passed on.
 */
export function closeWithTrigger(popup: PopupInternal, key: string, trigger: HTMLElement, passOn: () => void) {
  const { opener, element } = popup.popup
  const isHovered = opener === 'hover'
  if (!isHovered && !(opener === 'keyboard' && popup.focus)) return
  if (element?.matches(isHovered ? ':hover, :focus-within' : ':focus-within')) return
  inNextTask(() => {
    // The trigger may only have been set up anew, or the whole component is gone.
    const isLost = !popup.parts.triggerElement(key) && (popup.popup.element ?? trigger).isConnected
    if (!isLost || popup.store.get().trigger !== key) return
    popup.control.hide({ reason: isHovered ? 'trigger-hover' : 'focus-out', focus: false })
    passOn()
  })
}
