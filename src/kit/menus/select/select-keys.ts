import { isHeldPress } from '#kit/core/input/held-keys.ts'
import { listStep } from '#kit/behaviours/list-keys.ts'
import type { ListStep } from '#kit/behaviours/list-steps.ts'
import { isPrintableKey } from '#kit/behaviours/typeahead.ts'
import { isLocked } from '#kit/collections/list-parts/field-state.ts'
import { isApple } from '#kit/core/input/page.ts'
import type { OpenRequest } from '#kit/overlays/popup/open-requests.ts'
import { hasVirtualFocus } from './select-state.ts'
import type { SelectList } from './select-list.ts'

type Setup = SelectList & {
  readonly prepare: () => void
  readonly show: (request: OpenRequest) => void
  readonly close: (event: Event) => void
  /** Writes into the search field. */
  readonly write: (query: string, event: Event) => void
  readonly choose: (key: string, event: Event) => void
  /** Tab and Escape mean the same in every popup. */
  readonly popupKeydown: (event: KeyboardEvent) => void
}

const ENDS: { readonly [key: string]: ListStep | undefined } = { PageUp: 'first', PageDown: 'last' }
const TEXT_ENDS: typeof ENDS = { Home: 'first', End: 'last' }
const OPENING: { readonly [key: string]: string | undefined } = {
  ArrowDown: 'selected',
  ArrowUp: 'selected',
  Home: 'first',
  End: 'last',
}

/** Handles the keys of a select: on its trigger, in its list and in its search field. */
export function createSelectKeys({ store, listbox, control, ...select }: Setup) {
  const press = (event: KeyboardEvent) => {
    const { highlighted } = store.get()
    event.preventDefault()
    // The key that opened the list may still be held.
    if (highlighted === null || event.repeat) return
    const item = listbox.element(highlighted)
    if (item?.matches('a[href]')) item.click()
    else select.choose(highlighted, event)
  }
  const typeInList = (event: KeyboardEvent): boolean => {
    const found = listbox.search(event.key, store.get().highlighted)
    if (!found) return false
    event.preventDefault()
    listbox.highlight(found.key, { event })
    return true
  }
  /** Selects by typing while the list is closed. */
  const typeOnTrigger = (event: KeyboardEvent) => {
    const state = store.get()
    const current = control.selection.keys()[0] ?? null
    const found = state.multiple || isLocked(state) ? undefined : listbox.search(event.key, current)
    if (found) {
      listbox.remember(found.key, found.label, found.value)
      control.setValue(found.value, { reason: 'list-navigation', event })
    }
    if (found || event.key !== ' ') event.preventDefault()
  }

  /** Opens a list that can be searched, with what is typed; until its field has the focus, that still comes here. */
  const typeIntoSearch = (event: KeyboardEvent) => {
    event.preventDefault()
    if (!store.get().open) select.show({ by: 'keyboard', reason: 'trigger-press', event })
    if (store.get().open) select.write(store.get().query + event.key, event)
  }

  /** What both the list and its search field answer; whether it was such a key. */
  const moveOrLeave = (event: KeyboardEvent, step: ListStep | undefined): boolean => {
    const { key, altKey } = event
    const { multiple, highlighted } = store.get()
    if (altKey && key === 'ArrowDown') return true
    if (altKey && key === 'ArrowUp') {
      event.preventDefault()
      if (highlighted !== null && !multiple) select.choose(highlighted, event)
      else select.close(event)
    } else if (step !== undefined) {
      event.preventDefault()
      listbox.move(step, event)
    } else if (key === 'Tab' || key === 'Escape') select.popupKeydown(event)
    else return false
    return true
  }
  const stepOf = (event: KeyboardEvent) => ENDS[event.key] ?? listStep(event, { apple: isApple() })

  const onListKeyDown = (event: KeyboardEvent) => {
    const { key } = event
    if (moveOrLeave(event, TEXT_ENDS[key] ?? stepOf(event))) return
    if (key === ' ' && listbox.typing()) {
      if (typeInList(event)) return
      listbox.resetTyping()
    }
    if (key === 'Enter' || key === ' ') press(event)
    else if (isPrintableKey(event)) typeInList(event)
  }

  return {
    onListKeyDown,
    onInputKeyDown: (event: KeyboardEvent) => {
      if (!moveOrLeave(event, stepOf(event)) && event.key === 'Enter') press(event)
    },
    onTriggerKeyDown: (event: KeyboardEvent, trigger: HTMLElement) => {
      const state = store.get()
      const { key } = event
      if (state.searchable && !state.focusInList && key !== ' ' && isPrintableKey(event)) return typeIntoSearch(event)
      if (state.open) {
        if (hasVirtualFocus(state) && !state.searchable) onListKeyDown(event)
        return
      }
      const focus = OPENING[key]
      const isPressKey = key === 'Enter' || key === ' '
      const isPress = isPressKey && trigger.localName !== 'button'
      if (isHeldPress(event)) event.preventDefault()
      else if (key === ' ' && listbox.typing()) typeOnTrigger(event)
      else if (focus || isPress) {
        event.preventDefault()
        select.show({ by: 'keyboard', reason: 'trigger-press', event, focus })
      } else if (key !== ' ' && isPrintableKey(event)) {
        select.prepare()
        typeOnTrigger(event)
      }
    },
  }
}
