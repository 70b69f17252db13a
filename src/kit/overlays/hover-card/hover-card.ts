import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { placementPreset } from '../placement/placement-preset.ts'
import { arrowSlot, focusProps, placementProps, popupContentSlot } from '../popup/content-slots.ts'
import { createPopup } from '../popup/create-popup.ts'
import { focusTrigger } from '../popup/focus-trigger.ts'
import { hoverTrigger } from '../popup/hover-trigger.ts'
import { ownsPopup } from '../popup/popup-attributes.ts'
import { popoverReset, type PopupPreset } from '../popup/popup-preset.ts'
import { hoverPopupOptions, startPopupState } from '../popup/popup-state.ts'
import { triggerPayload } from '../popup/trigger-payload.ts'
import { bindTrigger, hoverTriggerSlot } from '../popup/trigger-slots.ts'

export const hoverCardPreset: PopupPreset = {
  behavior: 'hoverCard',
  delay: 600,
  closeDelay: 300,
  payload: triggerPayload,
  placement: placementPreset,
  hover: hoverTrigger,
  focus: focusTrigger,
  resetStyles: popoverReset,
}

/** More about a link, while the pointer or the keyboard's focus rests on it. */
export const hoverCard = defineComponent({
  name: 'hover-card',
  options: hoverPopupOptions,
  state: startPopupState,
  sync: ({ open }) => (open === undefined ? {} : { open }),
  asleep: ({ open, defaultOpen, controller }) => open === undefined && !defaultOpen && !controller,
  api: context => createPopup(context, { preset: hoverCardPreset }),
  slots: define => ({
    trigger: define({
      ...hoverTriggerSlot,
      attrs: (state, { key }) => openAttrs(state.open && ownsPopup(state, key)),
      asleep: (element, part) => {
        const unbind = bindTrigger(element, part, hoverCardPreset)
        if (!element.id && part.store.get().trigger === part.key) element.id = `${part.id}-trigger`
        return unbind
      },
    }),
    content: define({
      ...popupContentSlot,
      props: { ...placementProps, keepMounted: focusProps.keepMounted },
      state: ({ open, payload }) => ({ open, payload }),
    }),
    arrow: define(arrowSlot),
  }),
  agent: { actions: ['setOpen'] },
})
