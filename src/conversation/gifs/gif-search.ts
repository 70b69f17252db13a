import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { perSession } from '#src/lib/session-scope.ts'
import { rememberedProvider, rememberProvider } from './gif-memory.ts'
import type { GifItem, GifProvider, GifProviderId } from './gif-provider.ts'
import { gifProviders } from './gif-providers.ts'

const TYPING_PAUSE_MS = 350

export type GifSearchState = {
  readonly provider: GifProviderId
  /** As it was typed. */
  readonly word: string
  /** Nothing is searched for: the list has what everybody likes now. */
  readonly popular: boolean
  readonly shown: ShownGifs
  /** The provider that isn't in use takes no requests for now. */
  readonly otherLimited: boolean
}
export type ShownGifs =
  | { readonly kind: 'loading' }
  | {
      readonly kind: 'ready'
      readonly items: readonly GifItem[]
      readonly more: boolean
      readonly loadingMore: boolean
    }
  | { readonly kind: 'empty' }
  | { readonly kind: 'limit'; readonly backAt?: number }
  | { readonly kind: 'unreachable' }

export type GifSearch = {
  readonly providers: readonly GifProvider[]
  readonly subscribe: (listener: () => void) => Stop
  readonly snapshot: () => GifSearchState
  readonly type: (word: string) => void
  readonly switchTo: (provider: GifProviderId) => void
  readonly more: () => void
  readonly retry: () => void
  /** For pickers, when they open and close. */
  readonly open: () => void
  readonly close: () => void
}

/** The search that all pickers of the page share. */
export const gifSearch = perSession(() =>
  createGifSearch({ providers: gifProviders(), first: rememberedProvider() ?? 'klipy', remember: rememberProvider }),
)

type Setup = {
  readonly providers: readonly GifProvider[]
  readonly first: GifProviderId
  readonly remember: (provider: GifProviderId) => void
  readonly now?: () => number
  readonly pause?: number
}

export function createGifSearch({ providers, first, remember, now = Date.now, pause = TYPING_PAUSE_MS }: Setup) {
  const changes = createListeners()
  /** Until when a provider takes no requests; without an end until the person tries again. */
  const limits = new Map<GifProviderId, { readonly backAt?: number }>()
  let state: GifSearchState = {
    provider: first,
    word: '',
    popular: true,
    shown: { kind: 'loading' },
    otherLimited: false,
  }
  let lastPage = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  /** What is shown was found for an earlier word. */
  let isTyping = false
  /** Aborted as soon as something else is asked for: then its answer counts no more. */
  let current = new AbortController()

  const limitOf = (provider: GifProviderId) => {
    const limit = limits.get(provider)
    if (limit?.backAt === undefined || limit.backAt > now()) return limit
    limits.delete(provider)
    return undefined
  }
  const publish = (change: Partial<GifSearchState>) => {
    const next = { ...state, ...change }
    state = { ...next, otherLimited: providers.some(({ id }) => id !== next.provider && limitOf(id) !== undefined) }
    changes.tell()
  }
  const supersede = () => {
    clearTimeout(timer)
    current.abort()
    current = new AbortController()
    return current.signal
  }

  const load = async (kept?: Extract<ShownGifs, { kind: 'ready' }>) => {
    const signal = supersede()
    isTyping = false
    const provider = providers.find(({ id }) => id === state.provider) ?? providers[0]
    if (!provider) return publish({ shown: { kind: 'unreachable' } })
    const limit = limitOf(provider.id)
    if (limit) return publish({ shown: { kind: 'limit', ...limit } })

    const page = kept ? lastPage + 1 : 0
    publish({ shown: kept ? { ...kept, loadingMore: true } : { kind: 'loading' } })
    const word = state.word.trim()
    const request = word ? provider.search(word, page, signal) : provider.popular(page, signal)
    const answer = await request.catch((error: unknown) => {
      if (!signal.aborted) throw error
    })
    if (!answer || signal.aborted) return
    const popular = !word
    if (answer.kind === 'limit') {
      const { backAt } = answer
      limits.set(provider.id, backAt === undefined ? {} : { backAt })
    }
    if (answer.kind !== 'ok') return publish({ popular, shown: answer })
    lastPage = page
    const items = withoutRepeats([...(kept?.items ?? []), ...answer.value.items])
    const { more } = answer.value
    publish({
      popular,
      shown: items.length > 0 ? { kind: 'ready', items, more, loadingMore: false } : { kind: 'empty' },
    })
  }

  const search: GifSearch = {
    providers,
    subscribe: changes.add,
    snapshot: () => state,
    type(word) {
      supersede()
      isTyping = true
      const popular = !word.trim()
      publish({ word, popular })
      timer = setTimeout(() => void load(), popular ? 0 : pause)
    },
    switchTo(provider) {
      if (provider === state.provider) return
      remember(provider)
      state = { ...state, provider }
      void load()
    },
    more() {
      const { shown } = state
      if (shown.kind === 'ready' && shown.more && !shown.loadingMore && !isTyping) void load(shown)
    },
    retry() {
      if (limitOf(state.provider)?.backAt === undefined) limits.delete(state.provider)
      void load()
    },
    open: () => void load(),
    close() {
      supersede()
      state = { ...state, word: '', popular: true, shown: { kind: 'loading' } }
    },
  }
  return search
}

/** The first of equal ones stays. */
function withoutRepeats(items: readonly GifItem[]): readonly GifItem[] {
  const known = new Set<string>()
  return items.filter(({ id }) => !known.has(id) && known.add(id))
}
