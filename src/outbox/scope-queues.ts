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
  readonly onStoreFailed: (item: OutboxItem, error: unknown) => void
  /** Tells the window that leads that something was stored for it. */
  readonly wake: (scope: string) => void
}

/** One queue a scope, so that a scope that is stuck holds up no other. */
export function scopeQueues(options: Options) {
  const { storage, detector, run, clock, isOver, onStoreFailed, wake } = options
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

    /** Ends when the item is stored, not when it is sent. */
    async store(item: OutboxItem, isRetry: boolean) {
      const { scope, key } = item
      const queue = disposed ? undefined : open(scope)
      await queue?.started
      if (isOver(item)) return
      const write = writeOf(item, clock())
      const send = () =>
        new Promise<void>(stored => {
          const failed = (error: unknown) => {
            onStoreFailed(item, error)
            stored()
          }
          if (queue) queue.add(write, stored).catch(failed)
          else stored()
        })
      if (queue?.leads() && !isRetry) return send()

      const own = scopeStorage(storage, scope)
      const isFound = await storeWrite(own, write)
      if (isOver(item)) return own.delete(writeKey(write.id))
      // Only now: a page that closes in between must not lose the item.
      if (isRetry) await deleteFailed(storage, key)
      if (!isFound) await send()
      else if (queue?.leads()) await queue.load()
      else wake(scope)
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
