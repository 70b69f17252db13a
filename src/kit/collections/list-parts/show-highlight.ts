import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { scrollIntoViewWithin } from '#kit/behaviours/scroll-into-view.ts'
import type { Store } from '#kit/core/state/store.ts'

type FilteredList = {
  readonly store: Store<{ highlighted: string | null }>
  readonly listbox: Pick<ListNavigation, 'element'>
  readonly filterQuery: () => string
  /** Where the list scrolls. */
  readonly scrollRoot: () => HTMLElement | undefined
}

/** Brings the highlighted item back into view after the query has changed what stands before it. */
export function showHighlight({ store, listbox, filterQuery, scrollRoot }: FilteredList): () => void {
  let query = filterQuery()
  let timer: ReturnType<typeof setTimeout> | undefined
  const show = () => {
    const { highlighted } = store.get()
    const item = highlighted === null ? undefined : listbox.element(highlighted)
    if (item) scrollIntoViewWithin(item, scrollRoot())
  }
  const unsubscribe = store.subscribe(() => {
    const isNew = query !== filterQuery()
    query = filterQuery()
    if (!isNew) return
    clearTimeout(timer)
    // By then the page has rendered what the query leaves.
    timer = setTimeout(show)
  })
  return () => {
    unsubscribe()
    clearTimeout(timer)
  }
}
