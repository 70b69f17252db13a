import type { ReadingState } from '../runtime/reading.ts'
import type { ViewSource } from './view-sources.ts'

/** How current a view's data are. The time, when there is one, follows the text. */
type Freshness = { readonly text: string; readonly checkedAt?: number }

/** Of the sources that read something; nothing while there is nothing to wait for. */
export function readingsFreshness(
  sources: readonly ViewSource[],
  readings: Readonly<Record<string, ReadingState>>,
): Freshness | undefined {
  const states = sources
    .filter(({ id, load }) => load !== 'on-demand' || readings[id])
    .map(({ id }): ReadingState => readings[id] ?? { loading: true })
  if (states.length === 0) return undefined
  const times = states.flatMap(({ value }) => value?.checkedAt ?? [])
  const status = statusOf(states)
  const isLoading = states.some(({ loading }) => loading)
  const progress = times.length > 0 ? 'Refreshing…' : 'Loading…'
  const prefix = [...(isLoading ? [progress] : []), ...(status ? [status] : [])].join(' · ')
  if (times.length === 0) return { text: prefix || 'No data loaded' }
  const data = status === 'Refresh failed' ? 'Showing earlier data from' : 'Data from'
  return { text: prefix ? `${prefix} · ${data}` : 'Updated', checkedAt: Math.min(...times) }
}

function statusOf(states: readonly ReadingState[]): string | undefined {
  const failed = states.filter(({ error }) => error)
  if (failed.length === 0) return undefined
  if (failed.some(({ errorKind }) => errorKind === 'projection')) return 'Some data couldn’t be displayed'
  if (failed.every(({ value }) => value)) return 'Refresh failed'
  return states.some(({ value }) => value) ? 'Some data is unavailable' : 'Couldn’t load data'
}
