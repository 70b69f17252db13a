import { readFieldName } from '#kit/behaviours/field-name.ts'
import { readLocale } from '#kit/behaviours/locale.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { checkAutofill } from '#kit/core/input/native-value.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import type { Part, PartProps } from '#kit/core/parts/part.ts'
import { bindSheetTrigger } from '#kit/overlays/popup/sheet-trigger.ts'
import type { ComboboxApi } from './combobox-api.ts'
import type { ComboboxState } from './combobox-state.ts'

type InputPart = Part<PartProps, ComboboxApi, ComboboxState>

/** Clicks that a label passes on to its field. */
const labelClicked = new WeakSet<Element>()

/** Whether the person clicked the field's label, which only means to focus the field. */
export const isLabelClick = (input: Element) => labelClicked.has(input)

export function bindComboboxInput(input: HTMLInputElement, { api, store, id }: InputPart): () => void {
  const { internal } = api
  const { ownerDocument: document } = input
  const inlineInput = !input.closest('[data-slot="combobox-content"]')
  readLocale(input, pageLocale => store.set({ pageLocale }))
  readFieldName(input, store, id)
  queueFlush(internal.prepareIfNeeded)
  store.set({ inlineInput })
  checkAutofill(
    input,
    () => [store.get().query],
    () => internal.typed(input.value, new Event('input'), deepActiveElement(document) === input),
  )

  const noteLabelClick = ({ target }: Event) => {
    const label = target instanceof Element && target !== input ? target.closest('label') : null
    if (label?.control !== input) return
    labelClicked.add(input)
    setTimeout(() => labelClicked.delete(input))
  }
  document.addEventListener('click', noteLabelClick, true)
  const endSheetTrigger = bindSheetTrigger(input, {
    store,
    presentation: internal.presentation,
    open: internal.show,
  })
  return () => {
    document.removeEventListener('click', noteLabelClick, true)
    endSheetTrigger()
    if (inlineInput) store.set({ inlineInput: false })
  }
}
