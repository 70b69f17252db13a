import { createListeners } from '#src/lib/listeners.ts'

/** What the lists that fetch their items show; replaced on every change. */
export type SearchState<Item> = {
  readonly query: string
  readonly items: readonly Item[]
  readonly status: 'idle' | 'loading' | 'error'
  readonly error: unknown
  readonly hasMore: boolean
}
/** Loads a page of results; a list means that there are no more. */
export type SearchLoad<Item> = (
  query: string,
  details: { readonly signal: AbortSignal; readonly page: number },
) => SearchPage<Item> | PromiseLike<SearchPage<Item>>
type SearchPage<Item> = readonly Item[] | { readonly items?: readonly Item[]; readonly hasMore?: boolean }

export type SearchOptions = {
  /** How long typing must rest, in ms. */
  readonly debounce?: number
  readonly query?: string
  /** Load the first page at once. */
  readonly immediate?: boolean
  /** The shortest trimmed query that is searched for. */
  readonly minLength?: number
}
export type SearchLoader<Item> = {
  readonly getState: () => SearchState<Item>
  readonly subscribe: (listener: () => void) => () => void
  readonly setQuery: (query: string, typing?: { readonly composing?: boolean }) => void
  readonly reload: () => void
  readonly loadMore: () => void
  readonly cancel: () => void
}

export function createSearchLoader<Item>(load: SearchLoad<Item>, options: SearchOptions = {}): SearchLoader<Item> {
  const { debounce = 200, minLength = 0, query: initial = '' } = options
  const { add: subscribe, tell } = createListeners()
  let state: SearchState<Item> = { query: initial, items: [], status: 'idle', error: undefined, hasMore: false }
  let nextPage = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let request: AbortController | undefined

  const set = (change: Partial<SearchState<Item>>) => {
    state = { ...state, ...change }
    tell()
  }
  const stop = () => {
    clearTimeout(timer)
    request?.abort()
  }
  const isTooShort = (query: string) => query.trim().length < minLength
  const reset = (query: string) => {
    stop()
    nextPage = 0
    set({ query, items: [], status: 'idle', error: undefined, hasMore: false })
  }

  const loadPage = async (page: number) => {
    const { query } = state
    if (isTooShort(query)) return reset(query)
    stop()
    request = new AbortController()
    const { signal } = request
    set({ status: 'loading', error: undefined })
    let result: SearchPage<Item>
    try {
      result = await load(query, { signal, page })
    } catch (error) {
      if (!signal.aborted) set({ status: 'error', error })
      return
    }
    if (signal.aborted) return
    const { items = [], hasMore = false } = isList(result) ? { items: result } : result
    nextPage = page + 1
    set({ items: page === 0 ? items : [...state.items, ...items], status: 'idle', hasMore })
  }

  if (options.immediate) void loadPage(0)
  return {
    getState: () => state,
    subscribe,
    setQuery: (query, { composing = false } = {}) => {
      if (composing || (query === state.query && state.status === 'loading')) return
      if (isTooShort(query)) return reset(query)
      stop()
      // The items on show belong to the last query, so no page can be added to them.
      nextPage = 0
      set({ query, status: 'loading', error: undefined })
      timer = setTimeout(() => void loadPage(0), debounce)
    },
    reload: () => void loadPage(0),
    loadMore: () => {
      if (state.status !== 'loading' && state.hasMore) void loadPage(nextPage)
    },
    cancel: () => {
      stop()
      if (state.status === 'loading') set({ status: 'idle' })
    },
  }
}

const isList = <Item>(page: SearchPage<Item>): page is readonly Item[] => Array.isArray(page)
