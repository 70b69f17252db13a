import { deepActiveElement } from '#kit/core/input/page.ts'
import type { HoverGroup } from './hover-group.ts'
import { createHoverIntent } from './hover-intent.ts'
import type { PopupInternal } from './popup-internal.ts'

const DELAY_MS = 300

/** Popups that the pointer opened; at most one chain of them stays open. */
const hovered = new Set<PopupInternal>()

/** Opens a popup while the pointer is on a trigger of it, and closes it when the pointer goes elsewhere. */
export function hoverTrigger(popup: PopupInternal, group?: HoverGroup) {
  const { preset, store } = popup
  const isOn = () => {
    const { openOnHover, disabled } = popup.options()
    return (!preset.press || openOnHover === true) && !disabled
  }
  const intent = createHoverIntent({
    trigger: () => popup.trigger,
    popup: () => popup.popup.element,
    closesOnLeave: () => isHovered(popup),
    closeDelay: () => popup.options().closeDelay ?? preset.closeDelay ?? 0,
    close: event => {
      if (!popup.popup.element?.contains(deepActiveElement(document))) closeHovered(popup, event)
    },
  })
  const open = (event: PointerEvent, trigger: string, payload: unknown) => {
    const { parts } = popup
    if (!isOn() || parts.triggerProps(trigger).disabled || !parts.triggerElement(trigger)) return
    if (!group) {
      closeOtherHovered(popup, event)
      hovered.add(popup)
    }
    void popup.control.show({ by: 'hover', reason: 'trigger-hover', event, trigger, payload })
  }
  popup.onDestroy(() => {
    intent.clear()
    hovered.delete(popup)
  })

  return {
    enterTrigger: (event: PointerEvent, trigger: string, payload: unknown) => {
      if (event.pointerType === 'touch' || !isOn()) return
      if (!store.get().open) {
        const delay = popup.options().delay ?? preset.delay ?? DELAY_MS
        return intent.enter(event, group ? group.delay(delay) : delay, () => open(event, trigger, payload))
      }
      intent.stay()
      const request = { reason: 'trigger-hover', event, trigger, payload } as const
      if (store.get().trigger !== trigger) popup.control.takeOver(request)
    },
    enterContent: intent.stay,
    leaveTrigger: intent.leave,
    leaveContent: (event: PointerEvent) => {
      const { relatedTarget } = event
      const isOnTrigger = relatedTarget instanceof Node && popup.trigger?.contains(relatedTarget)
      if (!isOnTrigger) intent.leave(event)
    },
    clear: intent.clear,
  }
}
export type HoverTrigger = ReturnType<typeof hoverTrigger>

const isHovered = ({ store, popup }: PopupInternal) => store.get().open && popup.opener === 'hover'

const closeHovered = (popup: PopupInternal, event: Event) =>
  popup.control.hide({ reason: 'trigger-hover', event, focus: false })

/** Popups around the new one's trigger, or with the focus inside, stay. */
function closeOtherHovered(popup: PopupInternal, event: PointerEvent) {
  const { target } = event
  for (const other of hovered) {
    if (!isHovered(other)) hovered.delete(other)
    else if (other !== popup && !holdsAny(other, [target, deepActiveElement(document)])) closeHovered(other, event)
  }
}

const holdsAny = ({ popup }: PopupInternal, nodes: readonly (EventTarget | null)[]) =>
  nodes.some(node => node instanceof Node && popup.element?.contains(node))
