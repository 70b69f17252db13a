import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import { parseWrite, type Write } from '#src/outbox/stored-writes.ts'

const PREFIX = 'failed:'

/** Writes that were given up. They are kept, with all that the person wrote, until the person has decided. */
export const unsentWrites = (storage: KeyValueStorage) => ({
  keep: (write: Write) => storage.set(PREFIX + write.id, JSON.stringify(write)),
  forget: ({ id }: Write) => storage.delete(PREFIX + id),
  async read(): Promise<Write[]> {
    const keys = (await storage.keys()).filter(key => key.startsWith(PREFIX))
    const texts = await Promise.all(keys.map(key => storage.get(key)))
    return texts.flatMap(text => parseWrite(text) ?? [])
  },
})
