import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { createQueryInput } from '#kit/collections/list-parts/query-input.ts'
import type { SelectContext } from './select-state.ts'

/** Filters the open list by its search field, and keeps the best match highlighted until the person moves on. */
export function createSelectSearch(context: SelectContext, list: () => ListNavigation) {
  const { store } = context
  /** What the search itself highlighted. */
  let automatic: { readonly key: string | null } | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const typedText = () => {
    const { searchable, composingFrom, query } = store.get()
    return searchable ? (composingFrom ?? query) : ''
  }
  const filterQuery = () => (store.get().mounted ? typedText() : '')
  const input = createQueryInput(context, filterQuery)

  const highlightFirst = () => {
    const key = list().firstEnabled()?.key ?? null
    automatic = { key }
    list().highlight(key, { focus: false })
  }
  /** The options have changed. */
  const refresh = () => {
    const { open, searchable, highlighted } = store.get()
    if (!open || !searchable) return
    const isGone =
      highlighted !== null &&
      !list()
        .entries()
        .some(({ key }) => key === highlighted)
    const isAutomatic = automatic && (highlighted === null || highlighted === automatic.key)
    if (isGone || isAutomatic) highlightFirst()
  }
  store.subscribe((_live, _quiet, changed) => {
    if (!store.get().open) return
    if (changed.includes('query') || changed.includes('composingFrom')) highlightFirst()
    else if (changed.includes('items') || changed.includes('mounts')) {
      clearTimeout(timer)
      timer = setTimeout(refresh)
    }
  })
  context.onDestroy(() => clearTimeout(timer))

  return {
    ...input,
    filterQuery,
    isBlank: () => store.get().searchable && !typedText().trim(),
    highlighted: (key: string | null) => {
      if (key !== null && key !== automatic?.key) automatic = undefined
    },
    end: () => {
      automatic = undefined
    },
    /** The popup has closed. */
    clear: (reason: ChangeReason) => {
      if (store.get().query) input.setQuery('', reason)
    },
  }
}
export type SelectSearch = ReturnType<typeof createSelectSearch>
