import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { viewportSlot } from '../popup/content-slots.ts'
import { createDismissal } from '../popup/dismissal.ts'
import { popupPresentation } from '../popup/popup-presentation.ts'
import { popoverReset, type PopupPreset } from '../popup/popup-preset.ts'
import { popupOptions } from '../popup/popup-state.ts'
import { pressTrigger } from '../popup/press-trigger.ts'
import { triggerPayload } from '../popup/trigger-payload.ts'
import { createDialogApi } from './dialog-api.ts'
import { dialogSlots } from './dialog-slots.ts'
import { dialogOptions, startDialogState } from './dialog-state.ts'

export const dialogPreset: PopupPreset = {
  behavior: 'dialog',
  role: 'dialog',
  modal: true,
  payload: triggerPayload,
  dismissal: createDismissal,
  presentation: popupPresentation,
  press: pressTrigger,
  resetStyles: popoverReset,
}

/** A window inside the page; on a small touch screen it may be a sheet. */
export const dialog = defineComponent({
  name: 'dialog',
  options: {
    ...dialogOptions,
    modal: popupOptions.modal,
    presentation: popupOptions.presentation,
    /** As left out, presses outside close the dialog unless the page stays usable beside it. */
    closeOnOutsidePress: 'boolean',
  },
  state: options => ({ ...startDialogState(options), modal: options.modal ?? true }),
  sync: ({ open, modal = true }) => (open === undefined ? { modal } : { open, modal }),
  asleep: ({ open, defaultOpen, controller, presentation }) =>
    open === undefined && !defaultOpen && !controller && !presentation,
  api: context => createDialogApi(context, dialogPreset),
  slots: () => ({ ...dialogSlots(dialogPreset), viewport: viewportSlot }),
  agent: { actions: ['setOpen'] },
})
