/** Takes over an answer. Another read may follow, which tells more. */
type Take = (isLast: boolean) => void

type Read = {
  readonly at: number
  /** Nothing has happened since it was asked for. */
  isNew: boolean
  done: Promise<void>
  next?: PromiseWithResolvers<void>
}

/** A read that takes longer holds up no other: its connection may be dead. */
const PATIENCE_MS = 10_000

/**
 * One read at a time, and one more for all who asked meanwhile: if each replaced the one before it, news that come
 * faster than answers would leave no answer that counts.
 */
export function readsInTurn(run: () => Promise<Take>) {
  let current: Read | undefined
  let lastAt = 0

  const start = (): Promise<void> => {
    const before = current
    lastAt = Date.now()
    const read: Read = { at: lastAt, isNew: true, done: Promise.resolve() }
    current = read
    queueMicrotask(() => (read.isNew = false))
    read.done = run().then(take => {
      if (current !== read) return
      current = undefined
      read.next?.resolve(start())
      take(read.next === undefined)
    })
    before?.next?.resolve(read.done)
    return read.done
  }

  return {
    readNow: start,
    /** Finishes with an answer that was asked for from now on. */
    read(): Promise<void> {
      if (!current || Date.now() - current.at > PATIENCE_MS) return start()
      if (current.isNew) return current.done
      current.next ??= Promise.withResolvers()
      return current.next.promise
    },
    /** Doesn't wait for the read under way, whose connection was lost; one that began since then will do. */
    readAnew(since = Infinity): Promise<void> {
      if (current?.isNew) return current.done
      return lastAt < since ? start() : (current?.done ?? Promise.resolve())
    },
    /** What was asked for doesn't count any more. */
    drop() {
      current?.next?.resolve()
      current = undefined
    },
    isReading: () => current !== undefined,
  }
}
