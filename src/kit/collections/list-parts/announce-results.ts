import type { Store } from '#kit/core/state/store.ts'
import { announce } from '../announcer.ts'

const DELAY_MS = 500

export type ListEvent =
  | { readonly type: 'results'; readonly count: number; readonly query: string; readonly loading: boolean }
  | { readonly type: 'removed'; readonly label: string }
/** The text that tells of an event; nothing keeps silent. */
export type ListAnnouncement = (event: ListEvent) => string | null | undefined

/** The texts of lists that have none of their own. */
export const resultsAnnouncement = (event: ListEvent): string => {
  if (event.type === 'removed') return `${event.label} removed`
  if (event.loading) return 'Loading'
  if (event.count === 0) return 'No results'
  return event.count === 1 ? '1 result' : `${event.count} results`
}

export function announceRemoved(label: string, announcement: ListAnnouncement = resultsAnnouncement) {
  announce(announcement({ type: 'removed', label }) ?? '')
}

type Results = {
  readonly store: Store
  readonly query: () => string
  readonly count: () => number
  readonly loading: () => boolean
  readonly shown: () => boolean
  /** Another part already speaks of the results. */
  readonly silent: () => boolean
  /** Another part already says that there are none. */
  readonly empty: () => boolean
  readonly announcement: () => ListAnnouncement | undefined
}

/** Tells screen readers how many results a query has, once the person stops typing. */
export function announceResults({ store, announcement, ...list }: Results): () => void {
  let query = list.query()
  let isLoading = list.loading()
  let hasSaidLoading = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const speak = () => {
    if (!list.shown() || list.silent() || !list.query().trim()) return
    const event = { type: 'results', count: list.count(), query: list.query(), loading: list.loading() } as const
    const isLeftToOthers = event.count === 0 && !event.loading && list.empty()
    hasSaidLoading = event.loading
    if (!isLeftToOthers) announce((announcement() ?? resultsAnnouncement)(event) ?? '')
  }
  const unsubscribe = store.subscribe(() => {
    const hasEnded = isLoading && !list.loading()
    const isNewQuery = query !== list.query()
    query = list.query()
    isLoading = list.loading()
    if (!isNewQuery && !(hasEnded && hasSaidLoading)) return
    clearTimeout(timer)
    timer = setTimeout(speak, DELAY_MS)
  })
  return () => {
    unsubscribe()
    clearTimeout(timer)
  }
}
