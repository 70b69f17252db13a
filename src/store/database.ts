import { inTime } from '#src/lib/in-time.ts'

/** A higher version may only add stores, since windows of older versions of the application go on with them. */
const VERSION = 3
const KEY_PATHS = { records: 'id', offsets: 'scope', views: 'id', meta: 'key', outbox: 'id' } as const
export type StoreName = keyof typeof KEY_PATHS
const STORE_NAMES = Object.keys(KEY_PATHS)

export const CLEAR_EPOCH_KEY = '__clear_epoch__'
export const SCHEMA_EPOCH_KEY = 'schemaEpoch'

/** How often the database was emptied, and when last. */
export type ClearEpoch = { readonly epoch: number; readonly at: number }

/** How long another window that doesn't let go of the database may hold up this one. */
const MAX_OPENING_MS = 10_000

/** `onClosed` hears when the connection ended, so that a new one is needed. */
export async function openDatabase(
  factory: IDBFactory,
  name: string,
  schemaEpoch: unknown,
  onClosed: () => void,
): Promise<IDBDatabase> {
  const database = await openVersion(factory, name, VERSION).catch((error: unknown) => openNewer(factory, name, error))
  database.onclose = onClosed
  // Else a window of a newer version of the application could never upgrade it.
  database.onversionchange = () => {
    database.close()
    onClosed()
  }
  if (schemaEpoch !== undefined) await dropOtherSchema(database, schemaEpoch)
  return database
}

/** Opens the database as a newer version of the application left it, if that is why it couldn't be opened. */
async function openNewer(factory: IDBFactory, name: string, reason: unknown): Promise<IDBDatabase> {
  if (!(reason instanceof DOMException) || reason.name !== 'VersionError') throw reason
  const database = await openVersion(factory, name)
  if (STORE_NAMES.every(store => database.objectStoreNames.contains(store))) return database
  database.close()
  throw reason
}

async function openVersion(factory: IDBFactory, name: string, version?: number): Promise<IDBDatabase> {
  const request = factory.open(name, version)
  request.onupgradeneeded = () => version && createMissingStores(request.result)
  const opening = answerOf(request)
  try {
    return await inTime(opening, MAX_OPENING_MS, new Error('Another window holds up the local database'))
  } catch (error) {
    opening.then(
      database => database.close(),
      () => {}, // it has never opened
    )
    throw error
  }
}

export function answerOf<Answer>(request: IDBRequest<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('The local database gave no answer'))
  })
}

/** Runs the work in one transaction, which counts as a whole or not at all. */
export async function transact<Answer>(
  database: IDBDatabase,
  stores: readonly string[],
  work: (transaction: IDBTransaction) => Promise<Answer>,
): Promise<Answer> {
  const transaction = database.transaction(stores, 'readwrite')
  const ended = new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error ?? new Error('The local database dropped a write'))
  })
  const answer = work(transaction).catch((error: unknown) => {
    abort(transaction)
    throw error
  })
  return (await Promise.all([answer, ended]))[0]
}

export async function readClearEpoch(transaction: IDBTransaction): Promise<ClearEpoch> {
  const row = await answerOf(transaction.objectStore('meta').get(CLEAR_EPOCH_KEY))
  return { epoch: finite(row?.value), at: finite(row?.updatedAt) }
}

/** Empties the database and leaves a mark, from which windows that slept through it learn of it. */
export function emptyDatabase(database: IDBDatabase, schemaEpoch: unknown): Promise<ClearEpoch> {
  const stores = Array.from(database.objectStoreNames) // a newer version may have more
  return transact(database, stores, async transaction => {
    const epoch = (await readClearEpoch(transaction)).epoch + 1
    const at = Date.now()
    for (const name of stores) transaction.objectStore(name).clear()
    const meta = transaction.objectStore('meta')
    meta.put({ key: CLEAR_EPOCH_KEY, value: epoch, updatedAt: at })
    if (schemaEpoch !== undefined) meta.put({ key: SCHEMA_EPOCH_KEY, value: schemaEpoch, updatedAt: at })
    return { epoch, at }
  })
}

function createMissingStores(database: IDBDatabase) {
  for (const [name, keyPath] of Object.entries(KEY_PATHS)) {
    if (database.objectStoreNames.contains(name)) continue
    const store = database.createObjectStore(name, { keyPath })
    if (name === 'records') store.createIndex('by_collection', 'collection')
  }
}

/** Rows of another shape than the code expects go; the marks in `meta` stay. */
function dropOtherSchema(database: IDBDatabase, schemaEpoch: unknown): Promise<void> {
  return transact(database, STORE_NAMES, async transaction => {
    const meta = transaction.objectStore('meta')
    const stored = await answerOf(meta.get(SCHEMA_EPOCH_KEY))
    if (stored?.value === schemaEpoch) return
    for (const name of STORE_NAMES) if (name !== 'meta') transaction.objectStore(name).clear()
    meta.put({ key: SCHEMA_EPOCH_KEY, value: schemaEpoch, updatedAt: Date.now() })
  })
}

function abort(transaction: IDBTransaction) {
  try {
    transaction.abort()
  } catch {
    // The failure that brought us here has ended it already.
  }
}

const finite = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : 0)
