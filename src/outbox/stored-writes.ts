import { z } from '#core/zod.ts'
import type { KeyValueStorage } from '#src/store/live-records-store.ts'

const writeSchema = z
  .object({
    id: z.string(),
    /** `<module>.<command>`, or `outbox_send`. */
    mutationFnName: z.string(),
    mutations: z.array(z.unknown()),
    keys: z.array(z.string()),
    idempotencyKey: z.string(),
    createdAt: z.iso.datetime(),
    /** How often the backend failed at it, and since when. */
    retryCount: z.number(),
    failingSince: z.number().optional(),
    nextAttemptAt: z.number(),
    metadata: z.unknown(),
    version: z.literal(1),
  })
  .readonly()

/** A stored write, kept under `tx:<id>` until the backend took or refused it. */
export type Write = z.infer<typeof writeSchema>

const PREFIX = 'tx:'
export const writeKey = (id: string): string => PREFIX + id

/** Stores a write for the window that leads. False: that window can't find it there, so send it from this one. */
export async function storeWrite(storage: KeyValueStorage, write: Write): Promise<boolean> {
  try {
    await storage.set(writeKey(write.id), JSON.stringify(write))
    return (await storage.get(writeKey(write.id))) !== null
  } catch {
    return false // this window tells why, when it can't store it either
  }
}

/** All stored writes, the oldest first. */
export async function readWrites(storage: KeyValueStorage): Promise<Write[]> {
  const keys = (await storage.keys()).filter(key => key.startsWith(PREFIX))
  const texts = await Promise.all(keys.map(key => storage.get(key)))
  return texts.flatMap(text => parseWrite(text) ?? []).sort(byAge)
}

export const byAge = (a: Write, b: Write): number => Date.parse(a.createdAt) - Date.parse(b.createdAt)

export const parseWrite = (text: string | null): Write | undefined => parseStored(writeSchema, text)

/** Nothing, when the text isn't what the schema expects: whatever wrote it, nobody can use it any more. */
export function parseStored<Value>(schema: z.ZodType<Value>, text: string | null): Value | undefined {
  try {
    return schema.safeParse(JSON.parse(text ?? '')).data
  } catch {
    return undefined
  }
}
