import { openerOf } from '#kit/behaviours/opener.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { createPopup } from '../popup/create-popup.ts'
import type { PopupPreset } from '../popup/popup-preset.ts'
import type { PopupOptionKinds, PopupState } from '../popup/popup-state.ts'
import { displayedText } from './displayed-text.ts'

export type TooltipState = PopupState & {
  /** The tooltip opened right after another one. */
  instant: boolean
  /** Its trigger has no name of its own. */
  unnamed: boolean
  type: 'label' | 'description' | undefined
  shortcut: string | undefined
  apple: boolean
}
type TooltipOptionKinds = PopupOptionKinds & { readonly toggleable: 'boolean'; readonly closeOnPress: 'boolean' }

/** The api of a tooltip: a popup that also answers presses on its trigger. */
export function createTooltipApi(context: ComponentContext<TooltipOptionKinds, TooltipState>, preset: PopupPreset) {
  const { store } = context
  let isOpenedByPress = false
  /** After a press the tooltip stays away until the pointer has left the trigger. */
  let isHoverOff = false
  const tooltip = createPopup(context, {
    preset,
    rules: popup => ({
      onOpenChange: open => {
        if (open) store.set({ instant: popup.group?.isWarm() ?? false })
        // Nothing else tells screen readers of a tooltip that only a press shows.
        if (open && isOpenedByPress) setTimeout(() => void announceText(context.element('content')))
        isOpenedByPress = false
      },
    }),
  })
  const { popup, control, hover } = tooltip.internal

  const toggle = (trigger: string, payload: unknown, event: Event) => {
    const { open } = store.get()
    if (open && popup.opener !== 'hover') return void control.hide({ reason: 'trigger-press', event })
    if (context.options().disabled) return
    isOpenedByPress = !open
    void control.show({ by: openerOf(event), reason: 'trigger-press', event, trigger, payload })
  }
  return {
    ...tooltip,
    internal: Object.assign(tooltip.internal, {
      tooltipPress: (trigger: string, payload: unknown, event: Event, element: HTMLElement) => {
        const { toggleable, closeOnPress } = context.options()
        if (toggleable) return toggle(trigger, payload, event)
        if (closeOnPress === false || element.getAttribute('aria-disabled') === 'true') return
        hover?.clear()
        isHoverOff = openerOf(event) !== 'keyboard'
        control.hide({ reason: 'trigger-press', event })
      },
      enter: (event: PointerEvent, trigger: string, payload: unknown) => {
        if (!isHoverOff) hover?.enterTrigger(event, trigger, payload)
      },
      leave: (event: PointerEvent) => {
        isHoverOff = false
        hover?.leaveTrigger(event)
      },
    }),
  }
}

async function announceText(content: HTMLElement | undefined) {
  const { announce } = await import('#kit/collections/announcer.ts')
  if (content) announce(displayedText(content), { doc: content.ownerDocument })
}
