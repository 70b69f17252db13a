import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createDismissal } from '../popup/dismissal.ts'
import { popoverReset, type PopupPreset } from '../popup/popup-preset.ts'
import { popupOptions } from '../popup/popup-state.ts'
import { pressTrigger } from '../popup/press-trigger.ts'
import { triggerPayload } from '../popup/trigger-payload.ts'
import { createDialogApi } from './dialog-api.ts'
import { dialogSlots } from './dialog-slots.ts'
import { dialogOptions, startDialogState } from './dialog-state.ts'

export const alertDialogPreset: PopupPreset = {
  behavior: 'dialog',
  role: 'alertdialog',
  modal: true,
  payload: triggerPayload,
  dismissal: createDismissal,
  press: pressTrigger,
  resetStyles: popoverReset,
}

/** A question that the person must answer before anything else, or beside what they are doing if it isn't `modal`. */
export const alertDialog = defineComponent({
  name: 'alert-dialog',
  options: { ...dialogOptions, modal: popupOptions.modal },
  state: options => ({ ...startDialogState(options), modal: options.modal ?? true }),
  sync: ({ open, modal = true }) => (open === undefined ? { modal } : { open, modal }),
  asleep: ({ open, defaultOpen, controller }) => open === undefined && !defaultOpen && !controller,
  api: context => createDialogApi(context, alertDialogPreset),
  slots: () => dialogSlots(alertDialogPreset),
  agent: { actions: ['setOpen'] },
})
