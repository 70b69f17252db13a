import type { OffsetStore } from '#live/live-transport.ts'
import type { Stop } from '#src/lib/listeners.ts'

export type RecordRow = {
  readonly key: string
  readonly version: unknown
  readonly row: Readonly<Record<string, unknown>>
}
/** Which build of the application has stored it. */
type Stored = { readonly build?: string }
export type StoredRecordRow = RecordRow & Stored & { readonly id: string; readonly collection: string }
export type ViewRow = Stored & { readonly id: string; readonly data: unknown; readonly updatedAt: number }
export type MetaRow = { readonly key: string; readonly value: unknown; readonly updatedAt: number }

export type RecordChange =
  | { readonly type: 'upsert'; readonly rows: readonly StoredRecordRow[] }
  | { readonly type: 'delete'; readonly keys: readonly string[] }
  | { readonly type: 'clear' }
export type ViewChange =
  | { readonly type: 'upsert'; readonly views: readonly ViewRow[] }
  | { readonly type: 'delete'; readonly ids: readonly string[] }
  | { readonly type: 'clear' }

export interface KeyValueStorage {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  delete(key: string): Promise<void>
  keys(): Promise<string[]>
  clear(): Promise<void>
}

export type ViewOptions = {
  readonly notifyLocal?: boolean
  /** When the data was asked for, if not just now. What was learnt since is newer and stays. */
  readonly askedAt?: number
}

export type DeleteOptions = {
  /** The other windows go on showing what they have. */
  readonly onlyHere?: boolean
}

/** The pages' copy of live data, shared by all windows. Only a cache: callers log its failures and go on. */
export interface LiveRecordsStore extends OffsetStore {
  loadCollection(collection: string): Promise<StoredRecordRow[]>
  saveRecords(collection: string, rows: readonly RecordRow[]): Promise<void>
  deleteRecords(collection: string, keys: readonly string[]): Promise<void>
  deleteWhere(matches: (row: StoredRecordRow) => boolean, options?: DeleteOptions): Promise<void>
  clearCollection(collection: string): Promise<void>
  loadViews(): Promise<ViewRow[]>
  getCachedView(id: string): ViewRow | undefined
  getView(id: string): Promise<ViewRow | undefined>
  setView(id: string, data: unknown, options?: ViewOptions): Promise<void>
  setViews(views: readonly { readonly id: string; readonly data: unknown }[], options?: ViewOptions): Promise<void>
  deleteView(id: string): Promise<void>
  deleteViewsWhere(matches: (row: ViewRow) => boolean, options?: DeleteOptions): Promise<void>
  getMeta(key: string): Promise<MetaRow | undefined>
  setMeta(key: string, value: unknown): Promise<void>
  deleteMeta(key: string): Promise<void>
  setOffsets(offsets: Readonly<Record<string, string>>): Promise<void>
  clearAll(): Promise<void>
  /** Shared by all windows; in this window's memory where `isShared` finds no database that can be opened. */
  offlineStorage(namespace: string): KeyValueStorage
  /** Those in which earlier pages have left something. */
  offlineNamespaces(): Promise<string[]>
  isShared(): Promise<boolean>
  subscribe(collection: string, listener: (change: RecordChange) => void): Stop
  subscribeView(id: string, listener: (change: ViewChange) => void): Stop
  /** Hears the time of a clear learnt from the database, or nothing for a full wipe. */
  subscribeClear(listener: (clearedAt?: number) => void): Stop
  clearGeneration(): number
  lastClearAt(): number
  close(): void
}
