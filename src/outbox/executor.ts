import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import type { LeaderElection } from './leader-election.ts'
import type { OnlineDetector } from './online-detector.ts'
import { byAge, readWrites, writeKey, type Write } from './stored-writes.ts'

export type ExecutorOptions = {
  readonly storage: KeyValueStorage
  readonly election: LeaderElection
  readonly detector: OnlineDetector
  readonly run: (write: Write) => Promise<unknown>
  /** Whether a failed write stays and is tried again; else it is dropped. */
  readonly retry: (error: unknown, write: Write) => boolean
  /** Puts the optimistic change of a stored write back after a reload; gives the function that drops it. */
  readonly restore?: (write: Write) => () => void
}

/** Sends stored writes one at a time, the oldest first, from one window, until the backend takes or refuses them. */
export interface Executor {
  /** This window has asked for the lead and, when it got it, has read what is stored. */
  readonly started: Promise<void>
  leads(): boolean
  /**
   * Stores the write and sends it from this window, even when another one leads: then nobody else would find it (see
   * `storeWrite`). Settles with the outcome.
   */
  add(write: Write, onStored?: () => void): Promise<unknown>
  /** Picks up what other windows stored. Harmless at any time. */
  load(): Promise<void>
  /** Drops writes, also one that is on its way: its outcome no longer counts. */
  reject(matches: (write: Write) => boolean, error: Error): void
  /** What is stored stays, for the next window that leads. */
  dispose(): void
}

const FIRST_RETRY_MS = 1_000
const MAX_RETRY_MS = 60_000

type Entry = {
  readonly write: Write
  readonly undo?: () => void
  readonly resolve?: (value: unknown) => void
  readonly reject?: (error: unknown) => void
  readonly onStored?: () => void
  /** Only this window knows of it. */
  readonly alone: boolean
  stored: boolean
  tries: number
}

export function executor(options: ExecutorOptions): Executor {
  const { storage, election, detector } = options
  let queue: readonly Entry[] = []
  let running: Entry | undefined
  let resting: Entry | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let loading: Promise<void> | undefined
  let loadAgain = false
  /** What older windows left must go first, so nothing is sent before it was read. */
  let complete = false
  let disposed = false
  /** Writes that are over but may still be in the storage. */
  const over = new Set<string>()

  const insert = (entries: readonly Entry[]) => {
    queue = [...queue, ...entries].sort((a, b) => byAge(a.write, b.write))
  }

  const store = async (entry: Entry) => {
    const { id } = entry.write
    try {
      await storage.set(writeKey(id), JSON.stringify(entry.write))
      entry.stored = true
      entry.onStored?.()
      if (!queue.includes(entry)) void erase(id) // rejected while it was being stored
    } catch (error) {
      remove(entry)
      entry.reject?.(error)
    }
    sendNext()
  }

  const sendNext = () => {
    if (disposed || running || !detector.isOnline()) return
    const entry = election.isLeader() && complete ? queue[0] : queue.find(({ alone }) => alone)
    if (entry?.stored && entry !== resting) void send(entry)
  }

  const send = async (entry: Entry) => {
    running = entry
    let settle: () => void
    try {
      const value = await options.run(entry.write)
      settle = () => entry.resolve?.(value)
    } catch (error) {
      if (running !== entry) return
      if (options.retry(error, entry.write)) return rest(entry)
      settle = () => entry.reject?.(error)
    }
    if (running !== entry) return
    remove(entry)
    settle()
    sendNext()
  }

  const rest = (entry: Entry) => {
    running = undefined
    resting = entry
    clearTimeout(timer)
    timer = setTimeout(wake, Math.min(FIRST_RETRY_MS * 2 ** entry.tries++, MAX_RETRY_MS))
    sendNext()
  }

  const wake = () => {
    clearTimeout(timer)
    resting = undefined
    sendNext()
  }

  const remove = (entry: Entry) => {
    queue = queue.filter(other => other !== entry)
    if (running === entry) running = undefined
    void erase(entry.write.id)
    entry.undo?.()
  }

  const erase = async (id: string) => {
    over.add(id)
    try {
      await storage.delete(writeKey(id))
    } catch (error) {
      console.error('live: a finished write can’t be deleted', error)
      return // and stays in `over`, else the next load would send it again
    }
    await loading // it may have read the write before it was deleted
    over.delete(id)
  }

  const load = async () => {
    if (disposed || !election.isLeader()) return
    loadAgain = true
    await (loading ??= loadAll())
  }

  const loadAll = async () => {
    while (loadAgain) {
      loadAgain = false
      const writes = await readWrites(storage).catch(unreadable)
      if (disposed) return
      // Asked again meanwhile: what was read may have been cleared since.
      if (!loadAgain) take(writes)
    }
    loading = undefined
    sendNext()
  }

  /** All in one step: a send that ends between two of them would upset the order. */
  const take = (writes: readonly Write[]) => {
    const known = new Set(queue.map(({ write }) => write.id))
    const found = writes.filter(({ id }) => !known.has(id) && !over.has(id))
    insert(found.map(write => ({ write, undo: options.restore?.(write), alone: false, stored: true, tries: 0 })))
    complete = election.isLeader()
  }

  /** Often told twice: in answer to the request, and as a change. */
  const lead = async (leads: boolean) => {
    if (!leads) complete = false
    else if (!complete) await (loading ?? load())
  }

  const stopListening = [detector.subscribe(wake), election.onLeadershipChange(leads => void lead(leads))]

  return {
    started: election.requestLeadership().then(lead),
    leads: () => election.isLeader(),
    load,

    add: (write, onStored) =>
      new Promise((resolve, reject) => {
        const entry = { write, resolve, reject, onStored, alone: !election.isLeader(), stored: false, tries: 0 }
        insert([entry])
        void store(entry)
      }),

    reject(matches, error) {
      if (loading) loadAgain = true
      for (const entry of queue.filter(({ write }) => matches(write))) {
        remove(entry)
        entry.reject?.(error)
      }
      sendNext()
    },

    dispose() {
      disposed = true
      running = undefined
      clearTimeout(timer)
      for (const stop of stopListening) stop()
    },
  }
}

const unreadable = (error: unknown): Write[] => {
  console.error('live: stored writes can’t be read', error)
  return []
}
