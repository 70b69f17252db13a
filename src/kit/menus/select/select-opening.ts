import type { ListEntry } from '#kit/behaviours/list-entry.ts'
import { trackModality } from '#kit/behaviours/list-modality.ts'
import { openerOf } from '#kit/behaviours/opener.ts'
import { scrollIntoViewWithin } from '#kit/behaviours/scroll-into-view.ts'
import { isDisabled } from '#kit/collections/list-parts/field-state.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { eventInputType } from '#kit/core/input/modality.ts'
import type { PopupInternal, PopupRules } from '#kit/overlays/popup/popup-internal.ts'
import type { SelectList } from './select-list.ts'
import { hasVirtualFocus } from './select-state.ts'

type Setup = {
  readonly list: () => SelectList
  readonly element: (slot: string) => HTMLElement | undefined
  /** The selected item that is rendered. */
  readonly selectedItem: () => HTMLElement | undefined
  readonly onClose: () => void
  readonly onClosed: (reason: ChangeReason) => void
}

/** What a select does otherwise than other popups as it opens and closes. */
export function createSelectOpening({ list, element, selectedItem, onClose, onClosed }: Setup) {
  /** The item to be highlighted next. */
  let wanted: 'selected' | 'first' | 'last' = 'selected'

  const findWanted = (): ListEntry | undefined => {
    const { listbox, control } = list()
    const entries = listbox.entries().filter(entry => !entry.pinned && !listbox.disabled(entry))
    if (wanted === 'last') return entries.at(-1)
    const isSelected = ({ key, value }: ListEntry) => control.selection.isSelected(key, value)
    return (wanted === 'selected' ? entries.find(isSelected) : undefined) ?? entries[0]
  }

  return {
    rules: (popup: PopupInternal): PopupRules => ({
      open: ({ by, event, focus }, proceed) => {
        const { store } = list()
        if (isDisabled(store.get())) return false
        wanted = focus === 'first' || focus === 'last' ? focus : 'selected'
        const focusInList = event !== undefined && eventInputType(event) === 'virtual'
        store.set({ focusInList })
        const hasOpened = proceed(focusInList ? 'keyboard' : (by ?? openerOf(event)))
        if (!hasOpened) store.set({ focusInList: false })
        return hasOpened
      },
      dismiss: (reason, request) => {
        // Tab goes on from the trigger.
        if (reason === 'focus-out') popup.trigger?.focus({ preventScroll: true })
        popup.control.hide({ ...request, reason, focus: reason === 'focus-out' ? false : request.focus })
      },
      onShow: layer => {
        const { store } = list()
        const { opener } = popup.popup
        const { virtualFocus, presentation } = store.get()
        const isPointer = opener === 'pointer' || opener === 'touch'
        const timer =
          presentation === 'sheet'
            ? setTimeout(() => {
                const item = selectedItem()
                if (item) scrollIntoViewWithin(item, layer.el)
              })
            : undefined
        const stop = trackModality(layer.el, isPointer ? 'pointer' : 'keyboard', () =>
          virtualFocus ? [popup.trigger] : [],
        )
        return () => {
          clearTimeout(timer)
          stop()
        }
      },
      onOpenChange: open => {
        if (open) return
        const { listbox, store } = list()
        listbox.resetTyping()
        onClose()
        store.set({ highlighted: null })
      },
      onOpenChangeComplete: (open, details) => {
        if (open) return
        list().store.set({ focusInList: false })
        onClosed(details?.reason ?? 'imperative')
      },
    }),
    /** Highlights an item, and gives what gets the focus in the opened popup. */
    initialFocus: (): HTMLElement | undefined => {
      const { store, listbox } = list()
      const entry = findWanted()
      wanted = 'selected'
      if (entry) listbox.highlight(entry.key, { focus: false })
      const state = store.get()
      const item = entry && listbox.element(entry.key)
      const target = hasVirtualFocus(state) ? (element('input') ?? element('trigger')) : item
      return target ?? element('content')
    },
  }
}
