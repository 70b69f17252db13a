import type { ViewSource } from '../../format/view-sources.ts'
import type { ReadingState } from '../reading.ts'

/** Nothing is read more often by itself. */
const SHORTEST_INTERVAL_MS = 60_000

export type RefreshState = {
  readonly mode: 'manual' | 'paused' | 'polling' | 'scheduled'
  readonly intervalMs: number
  /** How many sources are read by themselves, and how many others there are. */
  readonly automatic: number
  readonly manual: number
  readonly canRefresh: boolean
}

export type Readings = Readonly<Record<string, ReadingState>>

type Running = { readonly mounted: boolean; readonly paused: boolean; readonly polling: boolean }

export const isReadable = ({ operation }: ViewSource) => operation !== 'action-result'

/** The sources whose readings ask to be read again. */
export const automaticSources = (sources: readonly ViewSource[], readings: Readings) =>
  sources.filter(
    source => isReadable(source) && source.load !== 'on-demand' && waitOf(readings[source.id]) >= SHORTEST_INTERVAL_MS,
  )

const waitOf = (state: ReadingState | undefined) => state?.value?.refreshAfterMs ?? 0

export function refreshStateOf(
  sources: readonly ViewSource[],
  readings: Readings,
  { mounted, paused, polling }: Running,
): RefreshState {
  const automatic = automaticSources(sources, readings)
  const isLoading = Object.values(readings).some(({ loading }) => loading)
  const running = polling ? 'polling' : 'scheduled'
  const active = automatic.length > 0 ? running : 'manual'
  return {
    mode: paused ? 'paused' : active,
    // All share the longest wait that one of them asks for.
    intervalMs: Math.max(SHORTEST_INTERVAL_MS, ...automatic.map(({ id }) => waitOf(readings[id]))),
    automatic: automatic.length,
    manual: sources.filter(isReadable).length - automatic.length,
    canRefresh: mounted && !paused && (polling || !isLoading),
  }
}
