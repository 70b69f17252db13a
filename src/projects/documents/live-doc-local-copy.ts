import { applyUpdate, type Doc, encodeStateAsUpdate, mergeUpdates } from 'yjs'
import { isRecord } from '#core/json-schema.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'

const SAVE_MS = 250

/** Updates of this origin are known here already, and go to the service only when it asks. */
export const LOCAL_COPY = 'local-persistence'

export type LocalCopyStore = Pick<LiveRecordsStore, 'getMeta' | 'setMeta' | 'subscribeClear' | 'clearGeneration'>

const keyOf = (docKey: string) => `yjs-doc:${docKey}`

/** What somebody wrote offline and has in another way since doesn't come back with the document. */
export const dropLocalCopy = (store: LocalCopyStore | undefined, docKey: string): void =>
  void store?.setMeta(keyOf(docKey), {}).catch(() => {}) // then it comes back

/** Keeps a document on this computer, so that it opens without the service and what was written offline stays. */
export function liveDocLocalCopy(doc: Doc, docKey: string, store: LocalCopyStore | undefined) {
  if (!store) return { hydrate: async () => {}, scheduleSave: () => {}, dispose: async () => {} }
  const key = keyOf(docKey)
  let timer: ReturnType<typeof setTimeout> | undefined
  let disposed = false

  const forget = () => {
    clearTimeout(timer)
    timer = undefined
  }
  const stopListening = store.subscribeClear(forget)

  const stored = async (): Promise<Uint8Array | undefined> => {
    const row = await store.getMeta(key).catch(() => undefined) // then there is no copy
    const update = isRecord(row?.value) ? row.value.update : undefined
    return update instanceof Uint8Array && update.length > 0 ? update : undefined
  }
  async function save() {
    forget()
    const own = encodeStateAsUpdate(doc)
    const generation = store?.clearGeneration()
    // Another window may have written offline what this one hasn't heard of.
    const known = await stored()
    if (generation !== store?.clearGeneration()) return
    const update = known ? mergeUpdates([known, own]) : own
    await store?.setMeta(key, { update }).catch(() => {}) // the service has it
  }

  return {
    async hydrate() {
      const generation = store.clearGeneration()
      const update = await stored()
      if (update && !disposed && generation === store.clearGeneration()) applyUpdate(doc, update, LOCAL_COPY)
    },
    scheduleSave() {
      if (!disposed) timer ??= setTimeout(() => void save(), SAVE_MS)
    },
    /** Writes at once what isn't written yet. */
    async dispose() {
      const saved = timer === undefined ? undefined : save()
      disposed = true
      stopListening()
      await saved
    },
  }
}
