import type { ListEntry } from '#kit/behaviours/list-entry.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { ComboboxContext, ComboboxList } from './combobox-list.ts'
import { filterQueryOf } from './combobox-state.ts'

/** Highlights the item that the person most likely wants, until they move on. */
export function createAutoHighlight(context: ComboboxContext, getList: () => ComboboxList) {
  const { store } = context
  let { autoHighlight } = context.options()
  /** What was highlighted here last. */
  let automatic: string | null = null

  const isFiltered = () => filterQueryOf(store.get()).trim() !== ''
  const target = (): ListEntry | undefined => {
    const wanted = context.options().autoHighlight
    if (!wanted || (wanted === true && !isFiltered())) return undefined
    const { listbox, isSelected } = getList()
    const enabled = listbox.entries().filter(entry => !entry.disabled)
    const own = enabled.filter(entry => !entry.pinned)
    if (isFiltered()) return own[0] ?? enabled[0]
    const selected = own.find(({ key, value }) => isSelected(key, value))
    return wanted === 'selected' ? selected : (selected ?? own[0])
  }
  const apply = (isForced: boolean) => {
    const { highlighted } = store.get()
    const { listbox } = getList()
    const entry = target()
    const isListed = highlighted !== null && listbox.entries().some(({ key }) => key === highlighted)
    if (entry && (isForced || !isListed || highlighted === automatic)) {
      automatic = entry.key
      if (entry.key !== highlighted) listbox.highlight(entry.key, { focus: false })
    } else if (highlighted !== null && !isListed) listbox.highlight(null)
  }
  const refresh = () => {
    if (store.get().open) apply(false)
  }

  store.subscribe((_live, _quiet, changed) => {
    if (store.get().open && ['items', 'mounts', 'query'].some(key => changed.includes(key))) queueFlush(refresh)
  })
  context.onOptions(options => {
    if (options.autoHighlight !== autoHighlight) queueFlush(refresh)
    autoHighlight = options.autoHighlight
  })

  return {
    apply,
    isFiltered,
    hasTarget: () => target() !== undefined,
    highlighted: (key: string | null) => {
      if (key !== automatic) automatic = null
    },
    forget: () => {
      automatic = null
    },
  }
}
export type AutoHighlight = ReturnType<typeof createAutoHighlight>
