import type { LiveRecordsStore } from '#src/store/live-records-store.ts'

/** The page's store, opened with its first use, so that a module which only mentions it opens no database. */
export function storeOnDemand(open: () => LiveRecordsStore): LiveRecordsStore {
  let store: LiveRecordsStore | undefined
  const close = () => {
    store?.close()
    store = undefined
  }
  return new Proxy({} as LiveRecordsStore, {
    get: (_, member: keyof LiveRecordsStore) => (member === 'close' ? close : (store ??= open())[member]),
  })
}
