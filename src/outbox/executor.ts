import { onAnswersLost } from '#live/try-again.ts'
import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import type { LeaderElection } from './leader-election.ts'
import type { OnlineDetector } from './online-detector.ts'
import { freeEntries } from './send-order.ts'
import { byAge, readWrites, writeKey, type Write } from './stored-writes.ts'
import { tellUnstored } from './unstored-notice.ts'

export type ExecutorOptions = {
  readonly storage: KeyValueStorage
  readonly election: LeaderElection
  readonly detector: OnlineDetector
  /** The signal ends a try whose answer is lost. */
  readonly run: (write: Write, signal: AbortSignal) => Promise<unknown>
  /** A failed write as it is kept and tried again; nothing drops it. */
  readonly retry: (error: unknown, write: Write) => Write | undefined
  /** Runs before such a write is dropped. Of one that an earlier page has left nobody else hears. */
  readonly onDrop?: (error: unknown, write: Write, isLeft: boolean) => Promise<void>
  /** Writes that touch the same thing are sent one after another. By default all do. */
  readonly thingsOf?: (write: Write) => readonly string[]
}

/** Sends stored writes, the oldest first, from one window, until the backend takes or refuses them. */
export interface Executor {
  /** This window has asked for the lead and, when it got it, has read what is stored. */
  readonly started: Promise<void>
  leads(): boolean
  /**
   * Stores the write and sends it from this window, even when another one leads: then nobody else would find it (see
   * `storeWrite`). What can't be stored is sent all the same, and only lost with the page. Settles with the outcome.
   */
  add(write: Write, onStored?: (isStored: boolean) => void): Promise<unknown>
  /** Picks up what other windows stored. Harmless at any time. */
  load(): Promise<void>
  /** Drops writes, also one that is on its way: its outcome no longer counts. */
  reject(matches: (write: Write) => boolean, error: Error): void
  /** What is stored stays, for the next window that leads. */
  dispose(): void
}

const FIRST_RETRY_MS = 1_000
const MAX_RETRY_MS = 60_000
/** A slow answer may still come so long after its connection was lost or in doubt. Then the write is sent again. */
const LATE_ANSWER_MS = 3_000
/** More at once would leave no connection to anybody else. */
const MAX_SENDING = 4

type Entry = {
  write: Write
  readonly resolve?: (value: unknown) => void
  readonly reject?: (error: unknown) => void
  readonly onStored?: (isStored: boolean) => void
  /** Only this window knows of it. */
  alone: boolean
  /** It was there before this window led. What comes later is another window's, which waits for the outcome. */
  readonly isLeft?: boolean
  state: 'storing' | 'waiting' | 'sending' | 'resting'
  tries: number
  timer?: ReturnType<typeof setTimeout>
}

const everything = ['']

export function executor(options: ExecutorOptions): Executor {
  const { storage, election, detector, thingsOf = () => everything } = options
  let queue: readonly Entry[] = []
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

  const store = async (entry: Entry, outcome: Promise<unknown>) => {
    const { id } = entry.write
    let isStored = true
    try {
      await storage.set(writeKey(id), JSON.stringify(entry.write))
    } catch (error) {
      isStored = false
      entry.alone = true
      tellUnstored(error, outcome)
    }
    entry.state = 'waiting'
    entry.onStored?.(isStored)
    if (!queue.includes(entry)) void erase(id) // rejected while it was being stored
    sendNext()
  }

  const sendNext = () => {
    if (disposed || !detector.isOnline()) return
    const own = election.isLeader() && complete ? queue : queue.filter(({ alone }) => alone)
    const free = freeEntries(own, ({ write }) => thingsOf(write)).filter(({ state }) => state === 'waiting')
    const sending = queue.filter(({ state }) => state === 'sending').length
    for (const entry of free.slice(0, MAX_SENDING - sending)) void send(entry)
  }

  const send = async (entry: Entry) => {
    entry.state = 'sending'
    const isOver = () => disposed || !queue.includes(entry)
    const lost = new AbortController()
    const stopDoubting = onAnswersLost(() => void setTimeout(() => lost.abort(), LATE_ANSWER_MS))
    let settle: () => void
    try {
      const value = await options.run(entry.write, lost.signal).finally(stopDoubting)
      settle = () => entry.resolve?.(value)
    } catch (error) {
      if (isOver()) return
      const next = lost.signal.aborted ? entry.write : options.retry(error, entry.write)
      if (next) return rest(entry, next)
      await options.onDrop?.(error, entry.write, entry.isLeft ?? false)
      settle = () => entry.reject?.(error)
    }
    if (isOver()) return
    remove(entry)
    settle()
    sendNext()
  }

  const rest = (entry: Entry, next: Write) => {
    if (next !== entry.write) storage.set(writeKey(next.id), JSON.stringify(next)).catch(unstorable)
    entry.write = next
    entry.state = 'resting'
    entry.timer = setTimeout(() => wake([entry]), Math.min(FIRST_RETRY_MS * 2 ** entry.tries++, MAX_RETRY_MS))
    sendNext()
  }

  const wake = (entries: readonly Entry[]) => {
    for (const entry of entries) {
      clearTimeout(entry.timer)
      if (entry.state === 'resting') entry.state = 'waiting'
    }
    sendNext()
  }

  const remove = (entry: Entry) => {
    queue = queue.filter(other => other !== entry)
    clearTimeout(entry.timer)
    void erase(entry.write.id)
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
    insert(found.map(write => ({ write, alone: false, isLeft: !complete, state: 'waiting', tries: 0 })))
    complete = election.isLeader()
  }

  /** Often told twice: in answer to the request, and as a change. */
  const lead = async (leads: boolean) => {
    if (!leads) complete = false
    else if (!complete) await (loading ?? load())
  }

  const stopListening = [detector.subscribe(() => wake(queue)), election.onLeadershipChange(leads => void lead(leads))]

  return {
    started: election.requestLeadership().then(lead),
    leads: () => election.isLeader(),
    load,

    add(write, onStored) {
      const alone = !election.isLeader()
      const entry: Entry = { write, onStored, alone, state: 'storing', tries: 0 }
      const outcome = new Promise<unknown>((resolve, reject) => Object.assign(entry, { resolve, reject }))
      insert([entry])
      void store(entry, outcome)
      return outcome
    },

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
      for (const { timer } of queue) clearTimeout(timer)
      for (const stop of stopListening) stop()
    },
  }
}

const unstorable = (error: unknown) => console.error('live: a write that failed can’t be stored again', error)

const unreadable = (error: unknown): Write[] => {
  console.error('live: stored writes can’t be read', error)
  return []
}
