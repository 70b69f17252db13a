import { useMemo, useSyncExternalStore } from 'react'
import { errorText } from '#src/lib/error-text.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { followViews } from './follow-views.ts'
import type { View, ViewState } from './view.ts'

/** One view of rows; those of many keys are shown as one. */
type RowsView<Row> = Pick<View<readonly Row[]>, 'subscribe' | 'getSnapshot' | 'refresh'>

type CombinedRows<Row> = {
  /** Holds every key, also one whose rows aren't there yet. */
  readonly byProject: ReadonlyMap<string, readonly Row[]>
  readonly all: readonly Row[]
  /** Nothing can be shown yet. */
  readonly loading: boolean
  /** Only when no view has loaded and none still may. */
  readonly error?: string
  /** At least one view failed without rows, whatever the others hold. */
  readonly someFailed: boolean
  readonly retry: () => void
}

type CombinedViews<Row> = {
  readonly subscribe: (listener: () => void) => Stop
  readonly getSnapshot: () => CombinedRows<Row>
}

/** Follows the same view of several projects. The function is called once for each, and must stay the same. */
export function useCombinedViews<Row>(
  keys: readonly (string | undefined)[],
  viewOf: (key: string) => RowsView<Row>,
): CombinedRows<Row> {
  const wanted = JSON.stringify([...new Set(keys.filter(Boolean))])
  const { subscribe, getSnapshot } = useMemo(
    () => combineViews<Row>(JSON.parse(wanted) as string[], viewOf),
    [wanted, viewOf],
  )
  return useSyncExternalStore(subscribe, getSnapshot)
}

export function combineViews<Row>(keys: readonly string[], viewOf: (key: string) => RowsView<Row>): CombinedViews<Row> {
  const followed = followViews(keys.map(viewOf))
  const retry = () => void followed.refresh()
  let seen: readonly ViewState<readonly Row[]>[] | undefined
  let combined: CombinedRows<Row> = {
    byProject: new Map(),
    all: [],
    loading: keys.length > 0,
    someFailed: false,
    retry,
  }

  return {
    subscribe: followed.subscribe,
    getSnapshot() {
      const states = followed.getSnapshot()
      if (seen !== states) combined = { ...combine(keys, states), retry }
      seen = states
      return combined
    },
  }
}

function combine<Row>(
  keys: readonly string[],
  states: readonly ViewState<readonly Row[]>[],
): Omit<CombinedRows<Row>, 'retry'> {
  const byProject = new Map(keys.map((key, index) => [key, states[index]?.data ?? []]))
  const all = [...byProject.values()].flat()
  const missing = states.filter(({ data }) => data === undefined)
  const failed = missing.filter(({ status }) => status === 'error')
  const isLoading = failed.length < missing.length
  const hasFailed = failed.length > 0 && failed.length === states.length
  return {
    byProject,
    all,
    loading: isLoading && all.length === 0,
    someFailed: failed.length > 0,
    ...(hasFailed && { error: errorText(failed[0]?.error, 'Couldn’t load.') }),
  }
}
