import type { ListEntry } from '#kit/behaviours/list-entry.ts'
import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { scrollIntoViewWithin } from '#kit/behaviours/scroll-into-view.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { Store } from '#kit/core/state/store.ts'
import { isDisabled } from '../list-parts/field-state.ts'
import type { SelectionModel } from '../list-parts/selection-model.ts'
import type { ListboxState } from './listbox.ts'

type Setup = {
  readonly store: Store<ListboxState>
  readonly listbox: ListNavigation
  readonly selection: SelectionModel
  readonly root: () => HTMLElement | undefined
}
type ItemLook = { readonly selected: boolean; readonly disabled: boolean }

/** Makes a list one tab stop, and keeps that where the person left it. */
export function createListboxFocus({ store, listbox, selection, root }: Setup) {
  /** The focus, or the pointer, is in the list. */
  let isActive = false
  /** The item that was focused last. */
  let remembered: string | null = null
  /** While items render for the first time, the first suitable one takes the tab stop. */
  let claimed: string | undefined
  let hasShownStop = false

  const entryWithFocus = (entries: readonly ListEntry[]) =>
    entries.find(({ key }) => listbox.element(key)?.contains(document.activeElement))
  const findStop = () => {
    const entries = listbox.entries()
    if (entries.some(({ key }) => key === remembered)) return remembered
    const focused = remembered === null ? undefined : entryWithFocus(entries)
    if (focused) {
      if (store.get().highlighted === remembered) listbox.highlight(focused.key, { focus: false })
      remembered = focused.key
      return remembered
    }
    const enabled = entries.filter(entry => !listbox.disabled(entry))
    const selected = enabled.find(({ key, value }) => selection.isSelected(key, value))
    return (selected ?? enabled[0] ?? entries[0])?.key ?? null
  }
  const updateStop = () => {
    const stop = findStop()
    claimed = undefined
    store.set({ stop })
    const element = stop === null ? undefined : listbox.element(stop)
    if (!element?.isConnected) return
    const { virtualFocus, keepInView } = store.get()
    // The list has held the focus since the item that had it went away.
    if (!virtualFocus && root()?.matches(':focus')) element.focus({ preventScroll: true })
    if (hasShownStop) return
    hasShownStop = true
    if (keepInView && selection.keys().length > 0) scrollIntoViewWithin(element, root())
  }
  const rememberStop = (key: string) => {
    remembered = key
    store.set({ stop: key })
  }

  const leave = () => {
    isActive = false
    listbox.highlight(null)
  }

  return {
    isActive: () => isActive,
    leave,
    activate: () => {
      isActive = true
    },
    updateStop,
    queueStop: () => queueFlush(updateStop),
    rememberStop,
    /** The page changed the value while nobody used the list. */
    forget: () => {
      if (!isActive) remembered = null
    },
    focusStop: () => {
      const { virtualFocus, highlighted, stop } = store.get()
      isActive = true
      const item = stop === null ? undefined : listbox.element(stop)
      const target = virtualFocus ? root() : item
      target?.focus({ preventScroll: true })
      if (virtualFocus && highlighted === null && stop !== null) listbox.highlight(stop)
    },
    focused: (key: string, event: Event) => {
      isActive = true
      rememberStop(key)
      if (store.get().highlighted !== key) listbox.highlight(key, { focus: false, event })
    },
    blurred: ({ target, relatedTarget }: FocusEvent, list: HTMLElement) => {
      if (relatedTarget instanceof Node && list.contains(relatedTarget)) return
      const leaveUnlessBack = () => {
        const isRemoved = target instanceof Node && !target.isConnected
        if (!isRemoved && !list.contains(document.activeElement)) leave()
      }
      // An item that is rendered anew gets its focus back in this turn.
      queueFlush(() => queueFlush(leaveUnlessBack))
    },
    itemTabIndex: (key: string, { selected, disabled }: ItemLook): string | null => {
      const state = store.get()
      if (state.virtualFocus) return '-1'
      if (isDisabled(state)) return null
      if (state.stop !== null) return state.stop === key ? '0' : '-1'
      const suits = selection.keys().length > 0 ? selected : !disabled
      if (suits) claimed ??= key
      return claimed === key ? '0' : '-1'
    },
  }
}
