import { afterEach, vi } from 'vitest'
import { createLiveRecordsStore, type LiveRecordsStoreOptions } from '#src/store/create-live-records-store.ts'
import { createRecords } from '../create-records.ts'
import type { RecordsOptions } from '../records-options.ts'
import { cardRecords, type Card } from './card-records.ts'

let ends: (() => void)[] = []
let dbName = 'records-test-0'
let tests = 0

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  for (const end of ends) end()
  ends = []
  indexedDB.deleteDatabase(dbName)
  dbName = `records-test-${++tests}`
})

/** Ends when the test does. */
export const atEnd = (end: () => void) => void ends.push(end)

/** Each store stands for one window; those of one test share a database. */
export function openStore(options: LiveRecordsStoreOptions = {}) {
  const store = createLiveRecordsStore({ dbName, ...options })
  atEnd(() => store.close())
  return store
}

export function openRecords(
  backend: Pick<RecordsOptions, 'client' | 'transport'>,
  options: Partial<RecordsOptions> = {},
) {
  const { client, transport } = backend
  const records = createRecords(cardRecords, { client, transport, ...options })
  atEnd(records.dispose)
  return records
}

export const cardOf = (id: string, updatedAt = 1, fields: Partial<Card> = {}): Card => ({
  id,
  projectId: 'p1',
  title: `Card ${id}`,
  updatedAt,
  ...fields,
})

/** What waits for timers, messages and storage of this turn has run. */
export const settled = () => new Promise(resolve => setTimeout(resolve))
