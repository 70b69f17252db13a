import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import { executor, type Executor, type ExecutorOptions } from './executor.ts'
import { writeOf, type OutboxItem } from './outbox-item.ts'
import { deleteFailed, scopeStorage } from './stored-items.ts'
import { storeWrite, writeKey, type Write } from './stored-writes.ts'

type Options = Pick<ExecutorOptions, 'detector' | 'run'> & {
  readonly storage: KeyValueStorage
  readonly election: () => ExecutorOptions['election']
  readonly clock: () => number
  /** Whether an item was cleared or discarded meanwhile. */
  readonly isOver: (item: OutboxItem) => boolean
  /** Tells the window that leads that something was stored for it. */
  readonly wake: (scope: string) => void
}

/** One queue a scope, so that a scope that is stuck holds up no other. */
export function scopeQueues(options: Options) {
  const { storage, detector, run, clock, isOver, wake } = options
  const queues = new Map<string, Executor>()
  let disposed = false

  const open = (scope: string): Executor => {
    const known = queues.get(scope)
    if (known) return known
    const election = options.election()
    const queue = executor({
      storage: scopeStorage(storage, scope),
      election,
      detector,
      run,
      retry: (_, write) => write,
    })
    queues.set(scope, queue)
    return queue
  }

  return {
    /** Has the scope's stored items sent, if this window leads or once it does. */
    async load(scope: string) {
      if (!disposed) await open(scope).load()
    },

    /** Ends when the item is stored, not when it is sent. Tells whether it is: a full disk keeps nothing from being sent. */
    async store(item: OutboxItem, isRetry: boolean): Promise<boolean> {
      const { scope, key } = item
      const queue = disposed ? undefined : open(scope)
      await queue?.started
      if (isOver(item)) return false
      const write = writeOf(item, clock())
      const send = () =>
        new Promise<boolean>(stored => {
          if (queue) queue.add(write, stored).catch(() => stored(false)) // cleared meanwhile
          else stored(false)
        })
      if (queue?.leads() && !isRetry) return send()

      const own = scopeStorage(storage, scope)
      const isFound = await storeWrite(own, write)
      if (isOver(item)) {
        await own.delete(writeKey(write.id))
        return false
      }
      if (!isFound) return send()
      // Only now: a page that closes in between must not lose the item.
      if (isRetry) await deleteFailed(storage, key).catch(() => {}) // the next page knows it as tried again
      if (queue?.leads()) await queue.load()
      else wake(scope)
      return true
    },

    reject(matches: (write: Write) => boolean, error: Error) {
      for (const queue of queues.values()) queue.reject(matches, error)
    },

    dispose() {
      disposed = true
      for (const queue of queues.values()) queue.dispose()
    },
  }
}
