import { listKeydown, listStep } from '#kit/behaviours/list-keys.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { isApple } from '#kit/core/input/page.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import type { ComboboxChoice } from './combobox-choice.ts'
import type { ComboboxContext, ComboboxList } from './combobox-list.ts'

type Setup = {
  readonly list: ComboboxList
  readonly choice: ComboboxChoice
  readonly show: (request: OpenRequest) => void
  readonly close: (reason: ChangeReason, event: Event) => void
}

/** Handles the keys of a combobox: in its field, in its list and on its button. */
export function createComboboxKeys(context: ComboboxContext, { list, choice, show, close }: Setup) {
  const { store } = context
  const { listbox, control } = list
  const open = (event: KeyboardEvent, focus?: 'first' | 'last') => {
    event.preventDefault()
    show({ by: 'keyboard', event, focus })
  }
  const press = (event: KeyboardEvent) => {
    // The key that chose an item may still be held: it neither chooses again nor sends the form.
    if (event.repeat) return event.preventDefault()
    const state = store.get()
    const addsText = state.multiple && context.options().allowCustomValue && state.query.trim() !== ''
    if (!state.open && !(addsText && state.composingFrom === null)) return
    event.preventDefault()
    const { highlighted } = state
    if (!state.open || highlighted === null) return choice.commitText(event)
    const item = listbox.element(highlighted)
    if (item?.matches('a[href]')) item.click()
    else choice.choose(highlighted, event)
  }

  return {
    onInputKeyDown: (event: KeyboardEvent, input: HTMLInputElement) => {
      const { key, altKey } = event
      const isOpen = store.get().open
      const step = listStep(event, { apple: isApple() })
      if (altKey && key === 'ArrowDown') {
        if (!isOpen) open(event)
      } else if (altKey && key === 'ArrowUp') {
        event.preventDefault()
        close('escape-key', event)
      } else if (step !== undefined && isOpen) {
        event.preventDefault()
        listbox.move(step, event)
      } else if (step === 1) open(event, 'first')
      else if (step === -1) open(event, 'last')
      else if (key === 'Enter') press(event)
      else if (key === 'Tab') close('focus-out', event)
      else if (key === 'Backspace' && store.get().multiple && !input.value) {
        const values = control.selection.values()
        if (values.length === 0) return
        event.preventDefault()
        choice.remove(values.at(-1), event)
      }
    },
    /** Only while a screen reader has put the focus into the list. */
    onListKeyDown: (event: KeyboardEvent) => {
      const { focusInList, highlighted } = store.get()
      const input = context.element('input')
      if (!focusInList || event.target === input) return
      if (event.key === 'Tab') return close('focus-out', event)
      listKeydown(event, {
        listbox,
        highlighted,
        choose: choice.choose,
        focusInput: () => {
          store.set({ focusInList: false })
          input?.focus({ preventScroll: true })
        },
      })
    },
    onTriggerKeyDown: (event: KeyboardEvent) => {
      if (store.get().open) return
      if (event.key === 'ArrowDown') open(event, 'first')
      else if (event.key === 'ArrowUp') open(event, 'last')
    },
  }
}
