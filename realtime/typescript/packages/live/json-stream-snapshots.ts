import { isRecord } from '#core/json-schema.ts'

export const JSON_STREAM_META_PREFIX = 'json-stream:'
const DATABASE = 'realtime-live-json-streams'
const STORE = 'snapshots'

/** What the items of a stream came to, up to the offset. */
export type Snapshot = { readonly key: string; readonly offset: string; readonly state: unknown }

/** Such as the pages' store of live records. */
export type SnapshotKeeper = {
  getMeta(key: string): Promise<{ readonly value: unknown } | undefined>
  setMeta(key: string, value: unknown): Promise<void>
}

/** Snapshots only save time: one that can't be read counts as none. */
export async function loadSnapshot(
  key: string,
  keeper: SnapshotKeeper | undefined,
  factory: IDBFactory | undefined,
): Promise<Snapshot | undefined> {
  try {
    const kept = keeper ? (await keeper.getMeta(JSON_STREAM_META_PREFIX + key))?.value : await readRow(key, factory)
    return isSnapshotPayload(kept) ? { key, offset: kept.offset, state: kept.state } : undefined
  } catch {
    return undefined // the stream is read anew
  }
}

export async function saveSnapshot(
  { key, offset, state }: Snapshot,
  keeper: SnapshotKeeper | undefined,
  factory: IDBFactory | undefined,
): Promise<void> {
  try {
    if (keeper) return await keeper.setMeta(JSON_STREAM_META_PREFIX + key, { offset, state })
    const database = await openSnapshotsDb(factory)
    database?.transaction(STORE, 'readwrite').objectStore(STORE).put({ key, offset, state })
  } catch {
    // the next one is tried again
  }
}

export const isSnapshotPayload = (value: unknown): value is Pick<Snapshot, 'offset' | 'state'> =>
  isRecord(value) && typeof value.offset === 'string' && 'state' in value

const databases = new WeakMap<IDBFactory, Promise<IDBDatabase | undefined>>()

/** The database of pages without a keeper. One that didn't open isn't tried again. */
export async function openSnapshotsDb(factory: IDBFactory | undefined): Promise<IDBDatabase | undefined> {
  if (!factory) return undefined
  const opened = databases.get(factory) ?? open(factory)
  databases.set(factory, opened)
  return opened
}

function open(factory: IDBFactory): Promise<IDBDatabase | undefined> {
  return new Promise<IDBDatabase>((resolve, reject) => {
    const request = factory.open(DATABASE, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE, { keyPath: 'key' })
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error(`${DATABASE} did not open`))
  }).catch(() => undefined)
}

async function readRow(key: string, factory: IDBFactory | undefined): Promise<unknown> {
  const database = await openSnapshotsDb(factory)
  if (!database) return undefined
  return new Promise((resolve, reject) => {
    const request = database.transaction(STORE).objectStore(STORE).get(key)
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error(`${DATABASE} could not be read`))
  })
}
