import { createAccess } from './guarded-access.ts'
import { createClearHistory } from './clear-history.ts'
import { createClears } from './clears.ts'
import { emptyDatabase, openDatabase } from './database.ts'
import type { LiveRecordsStore } from './live-records-store.ts'
import { offlineNamespaces, offlineStorage } from './offline-storage.ts'
import { storedRecords } from './stored-records.ts'
import { storedValues } from './stored-values.ts'
import { receiveViewChange, storedViews } from './stored-views.ts'
import { openWindowChannel, type Share } from './window-messages.ts'
import { createWindowMemory } from './window-memory.ts'

export type LiveRecordsStoreOptions = {
  readonly dbName?: string
  readonly channelName?: string
  readonly idbFactory?: IDBFactory
  /** Names the shape of the stored data: rows that were written under another one are dropped. */
  readonly schemaEpoch?: unknown
}

/** Opens the database at once; what is asked meanwhile waits for it. */
export function createLiveRecordsStore(options: LiveRecordsStoreOptions = {}): LiveRecordsStore {
  const { dbName = 'realtime-live-records', channelName = `${dbName}:sync`, schemaEpoch } = options
  const connect = connection(options.idbFactory ?? globalThis.indexedDB, dbName, schemaEpoch)
  const channel = openWindowChannel(channelName)
  const memory = createWindowMemory()
  const history = createClearHistory(memory.forget)
  const clears = createClears(history, channel.post)
  const access = createAccess(connect, history, clears)
  const share: Share = (start, change) => channel.post({ ...change, dbEpoch: history.epoch(), sentAt: start.at })

  channel.listen((message, sender) => {
    if (message.kind === 'clearing' || message.kind === 'clear') return clears.receive(message, sender)
    if (clears.inProgress() || !history.accepts(message)) return
    if (message.kind === 'view') receiveViewChange(memory, message.change)
    else memory.records.tell(message.collection, message.change)
  })

  return {
    ...storedRecords(access, history, memory, share),
    ...storedViews(access, history, clears, memory, share),
    ...storedValues(access),
    offlineStorage: namespace => offlineStorage(access, memory, namespace),
    offlineNamespaces: () => offlineNamespaces(access),
    isShared: () => access.isShared().catch(() => false), // as on a full disk
    clearAll: () =>
      clears.run(async () => {
        const database = await connect()
        return database && emptyDatabase(database, schemaEpoch)
      }),
    clearGeneration: history.generation,
    lastClearAt: history.lastClearAt,
    subscribe: memory.records.add,
    subscribeView: memory.views.add,
    subscribeClear: memory.clears.add,
    close() {
      access.close()
      clears.close()
      channel.close()
    },
  }
}

/** Gives the database, or nothing where it couldn't be opened when the page started. */
function connection(factory: IDBFactory | undefined, name: string, schemaEpoch: unknown) {
  if (!factory) return async () => undefined
  const open = async () => openDatabase(factory, name, schemaEpoch, forget)
  const forget = () => {
    opening = undefined
  }
  const warn = (error: unknown) => {
    console.warn(`The database "${name}" can't be opened; this window keeps its data in memory.`, error)
    return undefined
  }
  let opening: Promise<IDBDatabase | undefined> | undefined = open().catch(warn)

  // Connections end when the storage fails or is emptied, and when another page upgrades the database. While no new one
  // opens, writes fail: this window's memory is no place for what another window is to send.
  return () => {
    if (!opening) {
      opening = open()
      opening.catch(forget)
    }
    return opening
  }
}
