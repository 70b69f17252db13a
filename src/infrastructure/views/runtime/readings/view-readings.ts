import { createListeners } from '#src/lib/listeners.ts'
import { inTime } from '#src/lib/in-time.ts'
import { createLatest } from '#src/lib/latest.ts'
import type { OperationInput } from '../../format/operation-input.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { Reading, ReadingState } from '../reading.ts'
import type { ViewsOperations } from '../views-gateway.ts'
import { failedReading, readState } from './failed-reading.ts'
import { MOST_CALLS, readAtMostThree } from './read-at-most-three.ts'
import { automaticSources, isReadable, type Readings, refreshStateOf } from './refresh-state.ts'

const READ_WITHIN_MS = 25_000
const WAIT_AT_MOST_MS = 25_000

/** What a person chose to read of a source. */
type Selection = { readonly actionId: string; readonly input: OperationInput }
type Read = { readonly selection?: Selection; readonly byAgent?: boolean; readonly isForced?: boolean }

export type ViewReadings = ReturnType<typeof createViewReadings>

/**
 * Keeps a reading of each source of an open view. Reads may be slow, costly or limited: none begins while the view is
 * hidden, and few run at once. A call can't be withdrawn, so each pause begins a new epoch, and what was read in an
 * earlier one is dropped.
 */
export function createViewReadings(
  view: ViewDefinition,
  openedAt: number,
  onRead: ViewsOperations['onRead'],
  onAction: ViewsOperations['onAction'] = readsNoInput,
) {
  const { sources, actions } = view
  const changes = createListeners()
  const reads = new Map<string, ReturnType<typeof createLatest>>()
  const selections = new Map<string, Selection>()
  const calls = new Set<Promise<unknown>>()
  const refreshes = new Set<Promise<unknown>>()

  let readings: Readings = {}
  let revision = openedAt
  let mounted = false
  let visible = true
  let pauses = 0
  let polling = false
  let hasLoaded = false
  let runsNow = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const beginEpoch = createLatest()
  let isThisEpoch = beginEpoch()

  const isPaused = () => !visible || pauses > 0
  const refreshState = () => refreshStateOf(sources, readings, { mounted, paused: isPaused(), polling })
  let refresh = refreshState()

  const changed = () => {
    refresh = refreshState()
    schedule()
    changes.tell()
  }

  const schedule = () => {
    const isBusy = polling || refreshes.size > 0 || calls.size > 0 || timer !== undefined
    if (!mounted || isPaused() || isBusy || refresh.automatic === 0) return
    timer = setTimeout(() => void runCycle(), runsNow ? 0 : refresh.intervalMs)
    runsNow = false
  }

  const stopTimer = () => {
    clearTimeout(timer)
    timer = undefined
  }

  const cancel = ({ keepsLoading = false } = {}) => {
    stopTimer()
    isThisEpoch = beginEpoch()
    polling = false
    if (!keepsLoading) {
      readings = Object.fromEntries(Object.entries(readings).map(([id, state]) => [id, { ...state, loading: false }]))
    }
    changed()
  }

  const pauseWhile = async <Value>(work: () => Promise<Value>): Promise<Value> => {
    pauses += 1
    changed()
    try {
      return await work()
    } finally {
      pauses -= 1
      changed()
    }
  }

  /** Later reads, and whatever else changes the source, make this one void. */
  const beginRead = (sourceId: string) => {
    const begin = reads.get(sourceId) ?? createLatest()
    reads.set(sourceId, begin)
    return begin()
  }

  const forget = (sourceIds: readonly string[]) => {
    readings = Object.fromEntries(Object.entries(readings).filter(([id]) => !sourceIds.includes(id)))
  }

  const sourceOf = (sourceId: string) => sources.find(({ id }) => id === sourceId)
  const resultsOn = (nodeId: string | undefined) =>
    sources.filter(source => !isReadable(source) && source.nodeId === nodeId).map(({ id }) => id)

  /** Results of reviewed actions hold only as long as the reading that they were made over. */
  const store = (sourceId: string, state: ReadingState) => {
    const source = sourceOf(sourceId)
    const previous = readings[sourceId]?.value
    const isOther = previous !== undefined && state.value?.binding !== previous.binding
    if (source && isReadable(source) && (state.error !== undefined || isOther)) forget(resultsOn(source.nodeId))
    readings = { ...readings, [sourceId]: state }
    changed()
  }

  const call = (sourceId: string, selection: Selection | undefined, input: OperationInput, byAgent: boolean) => {
    const started = selection
      ? onAction(view.id, selection.actionId, revision, input, byAgent, false)
      : onRead(view.id, sourceId, revision)
    const settled = () => {
      calls.delete(started)
      changed()
    }
    calls.add(started)
    started.then(settled, settled)
    return inTime(started, READ_WITHIN_MS, new Error('Reading timed out.'))
  }

  const read = async (sourceId: string, { selection, byAgent = false, isForced = false }: Read = {}) => {
    const source = sourceOf(sourceId)
    const previous = readings[sourceId]
    const isWaiting = previous?.loading === true && !isForced
    if (!mounted || calls.size >= MOST_CALLS || !source || !isReadable(source) || isWaiting) return false
    const chosen = selection ?? selections.get(sourceId)
    const input = structuredClone(chosen?.input ?? source.input)
    const isLatest = beginRead(sourceId)
    const isSameEpoch = isThisEpoch
    const stillCounts = () => mounted && isSameEpoch() && isLatest()
    if (chosen && !previous?.value && !selections.has(sourceId)) selections.set(sourceId, chosen)
    try {
      const reading = call(sourceId, chosen, input, byAgent)
      store(sourceId, { value: previous?.value, input: previous?.input, loading: true })
      const value = await reading
      if (!stillCounts()) return false
      if (chosen) selections.set(sourceId, { ...chosen, input })
      store(sourceId, readState(value, input))
      return true
    } catch (error) {
      if (stillCounts()) store(sourceId, failedReading(readings[sourceId], error))
      return false
    }
  }

  const runCycle = async () => {
    timer = undefined
    if (!mounted || isPaused() || refreshes.size > 0) return schedule()
    const isSameEpoch = isThisEpoch
    const mayGoOn = () => mounted && !isPaused() && isSameEpoch() && calls.size < MOST_CALLS
    polling = true
    changed()
    await readAtMostThree(
      automaticSources(sources, readings).map(({ id }) => id),
      id => read(id),
      mayGoOn,
    )
    if (!isSameEpoch()) return undefined
    polling = false
    return changed()
  }

  /** Notes that work is under way, so that nothing else begins beside it. */
  const asRefresh = async <Value>(work: Promise<Value>): Promise<Value> => {
    refreshes.add(work)
    try {
      return await work
    } finally {
      refreshes.delete(work)
      changed()
    }
  }

  const readAll = (byAgent = false) => {
    const earlier = [...refreshes]
    cancel({ keepsLoading: true })
    const isSameEpoch = isThisEpoch
    const mayGoOn = () => mounted && isSameEpoch()
    const work = async () => {
      await Promise.allSettled(earlier)
      if (!mayGoOn()) return false
      const wanted = sources.filter(
        source => isReadable(source) && (source.load !== 'on-demand' || readings[source.id] !== undefined),
      )
      return readAtMostThree(
        wanted.map(({ id }) => id),
        id => read(id, { byAgent, isForced: true }),
        mayGoOn,
      )
    }
    return asRefresh(work())
  }

  const open = async () => {
    const reading = readAll()
    const isSameEpoch = isThisEpoch
    await reading
    if (mounted && visible && isSameEpoch()) hasLoaded = true
  }

  const refreshSource = (sourceId: string, selection?: Selection, byAgent = false): Promise<boolean> => {
    const wasPolling = polling
    stopTimer()
    if (wasPolling) cancel()
    const isSameEpoch = isThisEpoch
    const earlier = wasPolling || calls.size >= MOST_CALLS ? [...calls] : []
    return asRefresh(
      pauseWhile(async () => {
        const isFree = await waitForCalls(earlier)
        if (!isFree || !mounted || !isSameEpoch()) return false
        return read(sourceId, { selection, byAgent })
      }),
    )
  }

  return {
    get: () => readings,
    getRefresh: () => refresh,
    subscribe: changes.add,
    isCurrent: (sourceId: string, state: ReadingState | undefined) => mounted && readings[sourceId] === state,

    /** Begins to read when the view is seen; gives the function that ends all reading. */
    mount(mountedRevision: number, isVisible: boolean) {
      revision = mountedRevision
      mounted = true
      visible = isVisible
      hasLoaded = false
      if (visible) void open()
      else changed()
      return () => {
        mounted = false
        forget(sources.filter(source => !isReadable(source)).map(({ id }) => id))
        cancel()
      }
    },

    setVisible(isVisible: boolean) {
      if (isVisible === visible) return
      visible = isVisible
      if (!visible) cancel()
      else if (hasLoaded) {
        runsNow = true
        changed()
      } else if (mounted) void open()
    },

    /** Nothing is read by itself until the given function is called. */
    pause() {
      pauses += 1
      cancel()
      let isOver = false
      return () => {
        if (isOver) return
        isOver = true
        pauses -= 1
        changed()
      }
    },

    refresh: refreshSource,
    query: (sourceId: string, actionId: string, input: OperationInput, byAgent?: boolean) =>
      refreshSource(sourceId, { actionId, input }, byAgent),
    refreshAll: (byAgent?: boolean) => pauseWhile(() => readAll(byAgent)),

    clear(sourceId: string) {
      beginRead(sourceId)
      selections.delete(sourceId)
      const results = actions
        .filter(action => action.sourceId === sourceId)
        .flatMap(action => action.resultSourceId ?? [])
      forget([sourceId, ...results])
      changed()
    },

    clearResult(sourceId: string) {
      const source = sourceOf(sourceId)
      if (!source || isReadable(source)) return
      forget([sourceId])
      changed()
    },

    /** Shows what a reviewed action gave, when all is as it was at the review. */
    acceptResult(sourceId: string, result: Reading, expectedBinding: string | undefined, atRevision: number): boolean {
      const source = sourceOf(sourceId)
      const isFitting =
        mounted &&
        atRevision === revision &&
        source !== undefined &&
        !isReadable(source) &&
        expectedBinding !== undefined &&
        result.binding === expectedBinding &&
        sources.some(
          other =>
            isReadable(other) &&
            other.nodeId === source.nodeId &&
            !readings[other.id]?.error &&
            readings[other.id]?.value?.binding === expectedBinding,
        )
      if (!isFitting) return false
      beginRead(sourceId)
      store(sourceId, readState(result))
      return true
    },

    accept(sourceId: string, result: Reading) {
      if (!mounted) return
      beginRead(sourceId)
      store(sourceId, readState(result))
    },
  }
}

const readsNoInput = async () => {
  throw new Error('This view cannot read new input yet. Reopen it and try again.')
}

/** Whether the calls end soon enough to make another. */
const waitForCalls = (calls: readonly Promise<unknown>[]): Promise<boolean> =>
  calls.length === 0
    ? Promise.resolve(true)
    : inTime(Promise.allSettled(calls), WAIT_AT_MOST_MS, new Error('Too late')).then(
        () => true,
        () => false,
      )
