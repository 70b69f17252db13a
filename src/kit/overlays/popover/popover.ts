import { falseIfUnset } from '#kit/behaviours/batch-set.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { placementPreset } from '../placement/placement-preset.ts'
import {
  arrowSlot,
  descriptionSlot,
  focusProps,
  placementProps,
  popupContentSlot,
  titleSlot,
  viewportSlot,
} from '../popup/content-slots.ts'
import { createPopup } from '../popup/create-popup.ts'
import { createDismissal } from '../popup/dismissal.ts'
import { hoverTrigger } from '../popup/hover-trigger.ts'
import { popupContentAttrs, popupNameAttrs } from '../popup/popup-attributes.ts'
import { popupPresentation } from '../popup/popup-presentation.ts'
import { popoverReset, type PopupPreset } from '../popup/popup-preset.ts'
import { popupOptions, startPopupState } from '../popup/popup-state.ts'
import { pressTrigger } from '../popup/press-trigger.ts'
import { menuShortcutSlot, triggerShortcut } from '../popup/shortcut-slot.ts'
import { triggerPayload } from '../popup/trigger-payload.ts'
import { listenToHover, pressTriggerSlot } from '../popup/trigger-slots.ts'
import { watchName } from '../popup/watch-name.ts'

export const popoverPreset: PopupPreset = {
  behavior: 'popover',
  role: 'dialog',
  modal: false,
  payload: triggerPayload,
  dismissal: createDismissal,
  placement: placementPreset,
  presentation: popupPresentation,
  press: pressTrigger,
  hover: hoverTrigger,
  resetStyles: popoverReset,
}

const { disabled: _, ...options } = popupOptions
const triggerSlot = pressTriggerSlot(popoverPreset)

/** A panel beside its trigger. */
export const popover = defineComponent({
  name: 'popover',
  options,
  state: given => ({ ...startPopupState(given), modal: given.modal ?? false, apple: false, named: false }),
  sync: ({ open }) => (open === undefined ? {} : { open }),
  asleep: ({ open, defaultOpen, controller, presentation, openOnHover }) =>
    open === undefined && !defaultOpen && !controller && !presentation && !openOnHover,
  api: context => createPopup(context, { preset: popoverPreset }),
  slots: define => ({
    // One that opens on hover never sleeps.
    trigger: define({ ...triggerSlot, bind: listenToHover }),
    content: define({
      ...popupContentSlot,
      props: { ...placementProps, ...focusProps },
      role: 'dialog',
      state: ({ open, modal, presentation, payload }) => ({ open, modal, presentation, payload }),
      attrs: (state, view) => ({
        ...popupContentAttrs(state, view.id),
        ...popupNameAttrs(state, view.id, state.mounted ? view.api.internal.trigger : undefined),
        'aria-modal': state.modal === true ? 'true' : null,
        'data-presentation': state.presentation,
      }),
      bind: (element, part) => {
        falseIfUnset(part.store, 'titled')
        const ends = [watchName(element, part.store), popupContentSlot.bind(element, part)]
        return () => ends.forEach(end => end())
      },
    }),
    viewport: define(viewportSlot),
    title: define(titleSlot),
    description: define(descriptionSlot),
    close: define({
      attrs: () => ({ type: 'button' }),
      press: ({ api }, event) => void api.internal.control.hide({ reason: 'close-press', event }),
    }),
    arrow: define(arrowSlot),
    shortcut: define(menuShortcutSlot(triggerShortcut)),
  }),
  agent: { actions: ['setOpen'] },
})
