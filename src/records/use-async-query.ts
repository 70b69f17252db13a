import { useCallback, useEffect, useEffectEvent, useMemo, useState, useSyncExternalStore } from 'react'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { asError } from './record-errors.ts'
import { repeatedRead } from './repeated-read.ts'

/** What a load has brought, or is about to. The data stays while it is read again, and when that fails. */
export type AsyncQuery<Data> = { readonly data?: Data; readonly error?: Error; readonly fetching: boolean }

type Load<Data> = (signal: AbortSignal) => Promise<Data>
type Running = { state: AsyncQuery<unknown>; readers: number; readonly stop: Stop }

const idle: AsyncQuery<never> = { fetching: false }
const loading: AsyncQuery<never> = { fetching: true }

/** By key, for as long as somebody reads it. */
const loads = new Map<string, Running>()
const changes = createListeners()

/**
 * Brings together what no single view answers: once for all who read the same key. Without a key it loads nothing. What
 * got no answer is repeated until there is one.
 */
export function useAsyncQuery<Data>(key: string | undefined, load: Load<Data>) {
  const [count, setCount] = useState(0)
  const refetch = useCallback(() => setCount(next => next + 1), [])
  const own = key && `${key}#${count}`
  const run = useEffectEvent(load)
  useEffect(() => (own ? read(own, signal => run(signal)) : undefined), [own])
  const state = useSyncExternalStore(changes.add, () => (own ? (loads.get(own)?.state ?? loading) : idle))
  // A key names all that its load depends on, so its data is of one type.
  const data = useLastAnswer((state as AsyncQuery<Data>).data, key)
  return useMemo(() => ({ ...(state as AsyncQuery<Data>), data, refetch }), [state, data, refetch])
}

function read(key: string, load: Load<unknown>): Stop {
  const running = loads.get(key) ?? start(key, load)
  running.readers++
  return () => {
    running.readers--
    // React may leave and come back within one turn.
    queueMicrotask(() => {
      if (running.readers > 0 || loads.get(key) !== running) return
      loads.delete(key)
      running.stop()
    })
  }
}

function start(key: string, load: Load<unknown>): Running {
  const controller = new AbortController()
  const settle = (state: AsyncQuery<unknown>) => {
    running.state = state
    changes.tell()
  }
  const run = () => {
    load(controller.signal).then(
      data => {
        if (controller.signal.aborted) return
        repeats.answered()
        settle({ data, fetching: false })
      },
      (reason: unknown) => {
        if (controller.signal.aborted) return
        settle({ error: asError(reason), fetching: false })
        repeats.tryLater(reason)
      },
    )
  }
  const repeats = repeatedRead(run)
  const stop = () => {
    controller.abort()
    repeats.stop()
  }
  const running: Running = { state: loading, readers: 0, stop }
  loads.set(key, running)
  run()
  return running
}
