import type { ListFilter } from '#kit/behaviours/filter-items.ts'
import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import type { ComponentContext, OptionParser } from '#kit/core/declaring/declaration.ts'
import type { Store } from '#kit/core/state/store.ts'
import { announceResults, type ListAnnouncement } from './announce-results.ts'
import type { ListStatus } from './load-more.ts'

type Options = { readonly announcement: OptionParser<ListAnnouncement | undefined> }
type Context = ComponentContext<Options, { status: ListStatus; settled: boolean }>
type Setup = {
  readonly listbox: Pick<ListNavigation, 'count' | 'visibleData'>
  readonly filter: () => ListFilter
  readonly filterQuery: () => string
  /** Whether the person sees what the query leaves. */
  readonly isShown: () => boolean
}

/** Tells the parts of a list, and screen readers, what its query leaves. */
export function createListResults(context: Context, { listbox, filter, filterQuery, isShown }: Setup) {
  const { store } = context
  const itemCount = () => listbox.count()
  context.onDestroy(
    announceResults({
      store,
      query: filterQuery,
      count: itemCount,
      loading: () => store.get().status === 'loading',
      shown: isShown,
      silent: () => context.element('status') !== undefined,
      empty: () => context.element('empty') !== undefined,
      announcement: () => context.options().announcement,
    }),
  )
  return {
    itemCount,
    isEmpty: () => (listbox.visibleData() !== undefined || store.get().settled) && itemCount() === 0,
    filterQuery,
    matchQuery: filterQuery,
    matchMode: () => {
      const mode = filter()
      return typeof mode === 'string' ? mode : undefined
    },
  }
}

/** Notes that a list which has just come had time to render its items, until the result is called. */
export function holdSettled(store: Store<{ settled: boolean }>): () => void {
  const timer = setTimeout(() => store.set({ settled: true }))
  return () => {
    clearTimeout(timer)
    store.set({ settled: false })
  }
}
