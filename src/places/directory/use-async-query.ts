import { useCallback, useEffect, useEffectEvent, useMemo, useState, useSyncExternalStore } from 'react'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { asError } from '#src/records/record-errors.ts'

/** What a load has brought, or is about to. */
export type AsyncQuery<Data> = { readonly data?: Data; readonly error?: Error; readonly fetching: boolean }

type Load<Data> = (signal: AbortSignal) => Promise<Data>
type Running = { state: AsyncQuery<unknown>; readers: number; readonly controller: AbortController }

const idle: AsyncQuery<never> = { fetching: false }
const loading: AsyncQuery<never> = { fetching: true }

/** By key, for as long as somebody reads it. */
const loads = new Map<string, Running>()
const changes = createListeners()

/** Brings together what no single view answers: once for all who read the same key. Without a key it loads nothing. */
export function useAsyncQuery<Data>(key: string | undefined, load: Load<Data>) {
  const [count, setCount] = useState(0)
  const refetch = useCallback(() => setCount(next => next + 1), [])
  const own = key && `${key}#${count}`
  const run = useEffectEvent(load)
  useEffect(() => (own ? read(own, signal => run(signal)) : undefined), [own])
  const state = useSyncExternalStore(changes.add, () => (own ? (loads.get(own)?.state ?? loading) : idle))
  // A key names all that its load depends on, so its data is of one type.
  return useMemo(() => ({ ...(state as AsyncQuery<Data>), refetch }), [state, refetch])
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
      running.controller.abort()
    })
  }
}

function start(key: string, load: Load<unknown>): Running {
  const controller = new AbortController()
  const running: Running = { state: loading, readers: 0, controller }
  const settle = (state: AsyncQuery<unknown>) => {
    if (controller.signal.aborted) return
    running.state = state
    changes.tell()
  }
  loads.set(key, running)
  load(controller.signal).then(
    data => settle({ data, fetching: false }),
    (reason: unknown) => settle({ error: asError(reason), fetching: false }),
  )
  return running
}
