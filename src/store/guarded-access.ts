import { createQueue } from '#src/lib/in-turn.ts'
import type { ClearHistory, Start } from './clear-history.ts'
import type { Clears } from './clears.ts'
import { answerOf, readClearEpoch, transact, type StoreName } from './database.ts'

export type Access = ReturnType<typeof createAccess>
/** "dropped": a clear or `close` came in between. */
export type Outcome = 'written' | 'dropped' | 'no-database'
type Work = (store: IDBObjectStore) => Promise<void> | void

/** The way to the database that keeps data from before a clear from being shown or written after it. */
export function createAccess(connect: () => Promise<IDBDatabase | undefined>, history: ClearHistory, clears: Clears) {
  let closed = false
  const isCurrent = (start: Start) => !closed && start.generation === history.generation()
  const copyInTurn = createQueue()

  /**
   * Writes unless a clear came in between since the start. The database takes one write after the other, so only one that
   * keeps a copy is given to it at a time: what somebody has done would have to wait for all of them.
   */
  const writeFrom = (start: Start, name: StoreName, work: Work): Promise<Outcome> =>
    name === 'outbox' ? writeNow(start, name, work) : copyInTurn(() => writeNow(start, name, work))

  async function writeNow(start: Start, name: StoreName, work: Work): Promise<Outcome> {
    const database = await connect()
    await clears.over()
    if (!isCurrent(start)) return 'dropped'
    if (!database) return 'no-database'
    const admitted = await transact(database, [name, 'meta'], async transaction => {
      const stored = await readClearEpoch(transaction)
      if (!isCurrent(start) || !history.admits(start, stored)) return false
      await work(transaction.objectStore(name))
      return true
    })
    return admitted && isCurrent(start) ? 'written' : 'dropped'
  }

  return {
    isCurrent,
    isShared: async () => (await connect()) !== undefined,

    /** Answers nothing when there is no database, or when a clear came in between. */
    async read<Answer>(
      name: StoreName,
      query: (store: IDBObjectStore) => IDBRequest<Answer>,
    ): Promise<Answer | undefined> {
      const start = history.begin()
      const isValid = () => isCurrent(start) && history.lastClearAt() < start.at
      const database = await connect()
      await clears.over()
      if (!database || !isValid()) return undefined
      try {
        const answer = await answerOf(query(database.transaction(name).objectStore(name)))
        return isValid() ? answer : undefined
      } catch (error) {
        if (isValid()) throw error
        return undefined
      }
    },

    writeFrom,
    write: (name: StoreName, work: Work) => writeFrom(history.begin(), name, work),

    close() {
      closed = true
      void connect().then(
        database => database?.close(),
        () => {}, // there is nothing to close
      )
    },
  }
}
