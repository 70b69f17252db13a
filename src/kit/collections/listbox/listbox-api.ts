import { keepEveryItem } from '#kit/behaviours/filter-items.ts'
import { entryValue, highlightIfSelectable, selectableEntry } from '#kit/behaviours/list-choices.ts'
import { createListNavigation, type ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { isOwnEvent } from '#kit/behaviours/own-parts.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { deepActiveElement, isTextEntry } from '#kit/core/input/page.ts'
import { isDisabled } from '../list-parts/field-state.ts'
import { createValueControl } from '../list-parts/value-control.ts'
import { createListboxChoice, pressModifiers } from './listbox-choice.ts'
import { createListboxFocus } from './listbox-focus.ts'
import { createListboxKeys } from './listbox-keys.ts'
import type { listboxOptions, ListboxState } from './listbox.ts'

export function createListboxApi(context: ComponentContext<typeof listboxOptions, ListboxState>) {
  const { store } = context
  const root = () => context.element('root')
  const loop = () => context.options().loop ?? true

  const listbox: ListNavigation = createListNavigation(
    {
      store,
      skipDisabled: true,
      toKey: value => control.keyOf(value),
      get focus() {
        return store.get().virtualFocus ? 'virtual' : 'real'
      },
      get active() {
        return focus.isActive()
      },
      get items() {
        return store.get().items
      },
      get container() {
        return root()
      },
      get keepInView() {
        return store.get().keepInView
      },
      onHighlight: (key, index, event) => {
        if (key !== null && store.get().virtualFocus) focus.rememberStop(key)
        context.options().onHighlight?.(entryValue(listbox, key), { index, event })
      },
      onRegister: () => focus.queueStop(),
    },
    keepEveryItem,
  )
  const control = createValueControl(context, listbox)
  const { selection } = control
  const focus = createListboxFocus({ store, listbox, selection, root })
  const choice = createListboxChoice(store, listbox, control)
  const onKeyDown = createListboxKeys({ store, listbox, choice, loop })

  if (store.get().items) focus.updateStop()
  store.subscribe((_live, _quiet, changed) => {
    // Its items lose the focus then, of which React tells nothing while it renders.
    if (focus.isActive() && isDisabled(store.get())) focus.leave()
    if (!changed.includes('value')) return
    choice.valueChanged()
    focus.forget()
    focus.queueStop()
  })

  return {
    getValue: () => store.get().value,
    setValue: control.setValue,
    clear: control.clear,
    selectAll: choice.selectAll,
    getHighlighted: () => entryValue(listbox, store.get().highlighted),
    /** Outside the list only the tab stop moves. */
    highlight: (value: unknown): boolean => {
      const key = value === null ? null : control.keyOf(value)
      if (focus.isActive()) return highlightIfSelectable(listbox, key, store.get().highlighted)
      if (key === null || !selectableEntry(listbox, key)) return false
      focus.rememberStop(key)
      return true
    },
    focus: focus.focusStop,
    internal: {
      ...control,
      ...focus,
      listbox,
      controlElement: root,
      isSelected: (key: string, value?: unknown) => selection.isSelected(key, listbox.valueOf(key) ?? value),
      isItemDisabled: (key: string, disabled = false) =>
        disabled || isDisabled(store.get()) || listbox.isItemDisabled(key),
      onKeyDown: (event: KeyboardEvent, list: HTMLElement) => {
        // An item may hold a text field, such as one to rename it.
        const isTyping = isTextEntry(deepActiveElement(list.ownerDocument))
        if (!isDisabled(store.get()) && !isTyping && isOwnEvent(list, event, '[role="listbox"]')) onKeyDown(event, list)
      },
      /** The pointer moves over a list that keeps the focus. */
      highlightVirtually: (key: string, event: Event) => {
        focus.activate()
        listbox.highlight(key, { event })
      },
      press: (key: string, event: Event) => {
        const { virtualFocus } = store.get()
        if (isDisabled(store.get())) return
        if (virtualFocus) {
          focus.focusStop()
          listbox.highlight(key, { event })
        } else if (!listbox.element(key)?.contains(document.activeElement)) {
          listbox.element(key)?.focus({ preventScroll: true })
        }
        choice.choose(key, event, pressModifiers(event))
      },
    },
  }
}
