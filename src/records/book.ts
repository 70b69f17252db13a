import type { Stop } from '#src/lib/listeners.ts'
import { createFollowers } from './followers.ts'
import { asError } from './record-errors.ts'
import { repeatedRead } from './repeated-read.ts'
import type { View } from './view.ts'

/** Single things by their ids: each is read once for all who show it, and many are read together. */
export type Book<Value> = {
  /** Holds those that are known by now. It loads until the rest is answered too. */
  readonly lookUp: (ids: readonly string[]) => Lookup<Value>
}
export type Lookup<Value> = Pick<View<ReadonlyMap<string, Value>>, 'subscribe' | 'getSnapshot' | 'refresh'>

type Source<Value> = {
  /** Leaves out those that aren't there. */
  readonly read: (ids: readonly string[]) => Promise<ReadonlyMap<string, Value>>
  /** Hears what becomes of them, while any is shown. */
  readonly follow: (news: News<Value>) => Stop
  /** What an earlier page knew of it. */
  readonly recall?: (id: string) => Value | undefined
}
type News<Value> = {
  readonly isNow: (id: string, value: Value | undefined) => void
  readonly hasChanged: (id: string) => void
  readonly readAgain: () => void
}

export function openBook<Value>({ read, follow, recall = () => undefined }: Source<Value>): Book<Value> {
  const known = new Map<string, Value | undefined>()
  /** How many show it now. */
  const wanted = new Map<string, number>()
  /** Those that were asked for. Some of the answers were failures. */
  const answered = new Map<string, { readonly error?: Error }>()
  /** By which read each is known, or will be. News of it take it away. */
  const current = new Map<string, number>()
  let reads = 0
  const due = new Set<string>()
  let version = 0
  let reading: Promise<void> | undefined

  function ask(ids: Iterable<string>) {
    for (const id of ids) if (!current.has(id)) due.add(id)
    if (due.size > 0) reading ??= Promise.resolve().then(readDue)
  }

  async function readDue() {
    const ids = [...due]
    due.clear()
    reading = undefined
    const own = ++reads
    for (const id of ids) current.set(id, own)
    const isLatest = (id: string) => current.get(id) === own
    try {
      const found = await read(ids)
      for (const id of ids) {
        if (isLatest(id)) known.set(id, found.get(id))
        answered.set(id, {})
      }
      repeats.answered()
      ask(wanted.keys()) // those that an earlier read didn't bring
    } catch (reason) {
      const error = asError(reason)
      for (const id of ids) {
        if (isLatest(id)) current.delete(id)
        answered.set(id, { error })
      }
      if (followers.isServed()) repeats.tryLater(reason)
    }
    tell()
  }

  const tell = () => {
    version++
    followers.tell()
  }
  const repeats = repeatedRead(() => ask(wanted.keys()))
  const followers = createFollowers(() => {
    const stop = follow({
      isNow(id, value) {
        if (!current.has(id) && !wanted.has(id)) return
        current.set(id, ++reads)
        known.set(id, value)
        answered.set(id, {})
        tell()
      },
      hasChanged(id) {
        current.delete(id)
        if (wanted.has(id)) ask([id])
      },
      readAgain() {
        current.clear()
        ask(wanted.keys())
      },
    })
    return () => {
      stop()
      repeats.stop()
      current.clear()
    }
  })

  const valueOf = (id: string) => {
    if (!known.has(id)) known.set(id, recall(id))
    return known.get(id)
  }

  return {
    lookUp(ids) {
      let seen = -1
      let shown: ReturnType<Lookup<Value>['getSnapshot']> = { status: ids.length === 0 ? 'ready' : 'loading' }

      const readNow = () => {
        const found = new Map<string, Value>()
        const missing: string[] = []
        for (const id of ids) {
          const value = valueOf(id)
          if (value === undefined) missing.push(id)
          else found.set(id, value)
        }
        const error = missing.map(id => answered.get(id)?.error).find(Boolean)
        const status = missing.some(id => !answered.has(id)) ? 'loading' : error ? 'error' : 'ready'
        const before = shown.data
        const isSame = before?.size === found.size && ids.every(id => found.get(id) === before.get(id))
        if (isSame && status === shown.status && error === shown.error) return shown
        return { status, data: isSame ? before : found, ...(error && { error }) } as const
      }
      return {
        subscribe(listener) {
          for (const id of ids) wanted.set(id, (wanted.get(id) ?? 0) + 1)
          const stop = followers.subscribe(listener)
          ask(ids)
          return () => {
            stop()
            for (const id of ids) {
              const others = (wanted.get(id) ?? 0) - 1
              if (others > 0) wanted.set(id, others)
              else wanted.delete(id)
            }
          }
        },
        getSnapshot() {
          if (seen !== version) shown = readNow()
          seen = version
          return shown
        },
        async refresh() {
          for (const id of ids) current.delete(id)
          ask(ids)
          await reading
        },
      }
    },
  }
}
