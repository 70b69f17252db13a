import { tabStops } from '#kit/behaviours/tab-stops.ts'
import type { PopupInternal } from './popup-internal.ts'

/** Opens a popup while the keyboard's focus is on a trigger of it. */
export function focusTrigger(popup: PopupInternal) {
  const { preset, store } = popup
  let timer: ReturnType<typeof setTimeout> | undefined
  const clear = () => clearTimeout(timer)
  popup.onDestroy(clear)

  return {
    clear,
    focusin: (event: FocusEvent, element: HTMLElement, trigger: string, payload: unknown) => {
      const { disabled, delay } = popup.options()
      if (disabled) return
      const open = () => {
        if (popup.parts.triggerProps(trigger).disabled || !element.matches(':focus-within')) return
        void popup.control.show({ by: 'keyboard', reason: 'trigger-focus', event, trigger, payload })
      }
      clear()
      const wait = store.get().open ? 0 : (preset.focusDelay ?? delay ?? preset.delay ?? 0)
      if (wait === 0) open()
      else timer = setTimeout(open, wait)
    },
    focusout: (event: FocusEvent) => {
      const { relatedTarget } = event
      clear()
      if (!store.get().open || popup.popup.opener === 'hover') return
      const isInContent = relatedTarget instanceof Node && popup.popup.element?.contains(relatedTarget)
      if (!isInContent && !popup.parts.isInTrigger(relatedTarget))
        popup.control.hide({ reason: 'focus-out', event, focus: false })
    },
    /** Whether Tab has nowhere to go in the popup, and so passes it by. */
    keydown: ({ key }: KeyboardEvent): boolean => {
      const content = popup.popup.element
      return key === 'Tab' && content !== undefined && tabStops(content).length === 0
    },
  }
}
export type FocusTrigger = ReturnType<typeof focusTrigger>
