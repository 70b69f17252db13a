import { createSearchLoader, type SearchLoad } from '#kit/behaviours/paged-search.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { TriggerMenuState } from './trigger-menu-state.ts'
import type { TriggerData, TriggerSource } from './trigger-rule.ts'

type Load = SearchLoad<TriggerData[number]>

const DEBOUNCE_MS = 150

/** Gets the suggestions: from data at once, from a function when the person stops typing. */
export function createTriggerLoading(store: Store<TriggerMenuState>, onLoaded: () => void) {
  let load: Load = () => []
  /** What the function was asked for last; answers for anything else are late. */
  let asked: string | undefined
  const loader = createSearchLoader<TriggerData[number]>((query, details) => load(query, details), {
    debounce: DEBOUNCE_MS,
  })
  loader.subscribe(() => {
    const { query, status, items } = loader.getState()
    if (query !== asked || status === 'loading') return
    store.set({ items, loading: status })
    onLoaded()
  })

  const cancel = () => {
    asked = undefined
    loader.cancel()
  }
  return {
    cancel,
    ask: (source: TriggerSource | undefined, query: string, isNew: boolean) => {
      if (isNew || typeof source !== 'function') cancel()
      if (typeof source !== 'function') return store.set({ items: source, loading: 'idle' })
      load = source
      asked = query
      store.set({ loading: 'loading', ...(isNew && { items: undefined }) })
      loader.setQuery(query)
    },
  }
}
