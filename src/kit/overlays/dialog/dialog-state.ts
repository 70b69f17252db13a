import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { popupOptions, type PopupState, startPopupState } from '../popup/popup-state.ts'
import { type CloseActionState, NO_ERRORS } from './close-action.ts'

export type PersistentElements = readonly (string | HTMLElement)[] | (() => readonly HTMLElement[])

/** The options of every dialog. */
export const dialogOptions = {
  container: popupOptions.container,
  open: popupOptions.open,
  defaultOpen: popupOptions.defaultOpen,
  onOpenChange: popupOptions.onOpenChange,
  onOpenChangeComplete: popupOptions.onOpenChangeComplete,
  onPayloadChange: popupOptions.onPayloadChange,
  dismissible: popupOptions.dismissible,
  onDismissAttempt: popupOptions.onDismissAttempt,
  controller: popupOptions.controller,
  /** Elements, or selectors of them, that stay usable beside the dialog. */
  persistentElements: kind<PersistentElements>('list'),
  /** What screen readers say when the action of a close part takes long. */
  pendingAnnouncement: 'string',
} as const

export type DialogState = PopupState &
  CloseActionState & {
    /** The dialog was opened from inside another one. */
    nested: boolean
    /** How many dialogs are open above it, one from the other. */
    stack: number
    apple: boolean
  }

export const startDialogState = (
  given: Pick<OptionValues<typeof dialogOptions>, 'open' | 'defaultOpen'>,
): DialogState => ({
  ...startPopupState(given),
  modal: true,
  presentation: 'dialog',
  nested: false,
  stack: 0,
  pending: null,
  errors: NO_ERRORS,
  apple: false,
})
