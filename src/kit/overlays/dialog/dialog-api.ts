import { focusables, isFocusable } from '#kit/behaviours/focusables.ts'
import { type ChangeReason, isDismissReason } from '#kit/core/state/change-source.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import { createPopup } from '../popup/create-popup.ts'
import type { Refusal } from '../popup/dismissal.ts'
import type { PopupInternal, PopupRules } from '../popup/popup-internal.ts'
import type { PopupPreset } from '../popup/popup-preset.ts'
import type { PopupOptionKinds } from '../popup/popup-state.ts'
import { type CloseActions, createCloseActions } from './close-action.ts'
import { DialogNesting } from './dialog-nesting.ts'
import type { dialogOptions, DialogState, PersistentElements } from './dialog-state.ts'

type DialogOptionKinds = PopupOptionKinds & typeof dialogOptions & { readonly closeOnOutsidePress: 'boolean' }
type DialogContext = ComponentContext<DialogOptionKinds, DialogState>

/** The api of a dialog, or of an alert dialog, which no press outside ever closes. */
export function createDialogApi(context: DialogContext, preset: PopupPreset) {
  const closing = createCloseActions(context, request => popup.internal.control.hide(request))
  const popup = createPopup(context, { preset, rules: internal => dialogRules(context, internal, closing) })
  return { ...popup, internal: Object.assign(popup.internal, { closePress: closing.press }) }
}
export type DialogApi = ReturnType<typeof createDialogApi>

function dialogRules(context: DialogContext, dialog: PopupInternal, closing: CloseActions): PopupRules {
  const { store } = context
  const isAlert = dialog.role === 'alertdialog'
  const nesting = new DialogNesting(store, () => dialog.control.hide({ reason: 'parent-close', focus: false }))
  let sheet: { nudge(): void } | undefined
  return {
    persistent: () => elementsOf(context.options().persistentElements ?? []),
    takesEscape: () => store.get().modal !== false || hasFocus(dialog.popup.element),
    preferredFocus: content => {
      const marked = [...content.querySelectorAll('[autofocus], [data-autofocus]')].find(isFocusable)
      if (marked || !isAlert) return marked
      // What an alert asks is best answered by a deliberate step.
      const closeParts = context.parts().filter(({ slot }) => slot === 'close')
      return focusables(content).find(element => closeParts.some(({ el }) => el === element))
    },
    refusal: reason => dialogRefusal(reason, store.get(), context.options(), isAlert),
    refused: () => sheet?.nudge(),
    bind: () => ({
      onSheet: shown => {
        sheet = shown
      },
    }),
    onShow: layer => nesting.join(layer),
    onOpenChange: open => {
      if (!open) nesting.leave()
      closing.openChanged(open)
    },
  }
}

/** Reasons that close a dialog even while an action of it is running. */
const FINAL_REASONS: ReadonlySet<ChangeReason> = new Set<ChangeReason>(['imperative', 'action', 'parent-close'])

function dialogRefusal(
  reason: ChangeReason,
  { pending, modal }: DialogState,
  { dismissible, closeOnOutsidePress = modal !== false }: ReturnType<DialogContext['options']>,
  isAlert: boolean,
): Refusal | undefined {
  const isDismissal = isDismissReason(reason)
  const isOutside = reason === 'outside-press'
  const isRefused =
    (pending !== null && !FINAL_REASONS.has(reason)) ||
    (isDismissal && dismissible === false) ||
    (isOutside && (isAlert || !closeOnOutsidePress))
  if (!isRefused) return undefined
  // Beside a dialog that leaves the page usable, a press outside is none of its business.
  return isDismissal && !(isOutside && modal !== true) ? 'attempt' : 'silent'
}

const hasFocus = (content: HTMLElement | undefined) => !!content?.contains(deepActiveElement(content.ownerDocument))

const elementsOf = (given: PersistentElements): readonly HTMLElement[] =>
  typeof given === 'function'
    ? given()
    : given.flatMap(item => (typeof item === 'string' ? [...document.querySelectorAll<HTMLElement>(item)] : item))
