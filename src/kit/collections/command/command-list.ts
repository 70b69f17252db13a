import { fuzzyScore } from '#kit/behaviours/fuzzy-score.ts'
import { keepLast } from '#kit/behaviours/keep-last.ts'
import { createFilteredList } from '#kit/behaviours/list-navigation.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { keepListing } from '../list-parts/keep-listing.ts'
import { createLoadMore } from '../list-parts/load-more.ts'
import { showHighlight } from '../list-parts/show-highlight.ts'
import { type CommandDataItem, pageData } from './command-data.ts'
import { type CommandContext, filterQueryOf } from './command-state.ts'

/** The items of the open page, filtered and ranked by the query. */
export function createCommandList(context: CommandContext) {
  const { store } = context
  const dataOfPage = keepLast(pageData)
  const countMount = () => store.set({ mounts: store.get().mounts + 1 })
  const filter = () => context.options().filter ?? 'fuzzy'
  const filterQuery = () => filterQueryOf(store.get())
  const container = () => context.element('list')

  const loadMore = createLoadMore({
    count: () => listbox.count(),
    status: () => store.get().status,
    onLoadMore: () => context.options().onLoadMore,
  })
  const listbox = createFilteredList<CommandDataItem>({
    store,
    focus: 'virtual',
    active: true,
    skipDisabled: true,
    get items() {
      return dataOfPage(store.get().items, store.get().pages)
    },
    get emptyItems() {
      return store.get().pages.length === 0 ? store.get().emptyItems : undefined
    },
    get query() {
      return filterQuery()
    },
    get filter() {
      return filter() === 'fuzzy' ? fuzzyScore : filter()
    },
    get rank() {
      return filter() === 'fuzzy' || typeof filter() === 'function'
    },
    get loop() {
      return context.options().loop ?? true
    },
    get container() {
      return container()
    },
    onLastReached: loadMore.reached,
    onRegister: () => queueFlush(countMount),
  })

  context.onDestroy(showHighlight({ store, listbox, filterQuery, scrollRoot: container }))
  keepListing(store, listbox, {
    entry: key => {
      const { pending, error } = store.get()
      return pending.includes(key) ? 'p' : error?.key === key ? 'e' : ''
    },
    selectedKeys: () => (store.get().pending.length > 0 || store.get().error ? undefined : []),
    inputs: () => [store.get().pending, store.get().error],
  })
  return { listbox, loadMore, filter, filterQuery }
}
export type CommandList = ReturnType<typeof createCommandList>
