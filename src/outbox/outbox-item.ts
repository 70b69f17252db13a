import { z } from '#core/zod.ts'
import { randomId } from '#core/random-id.ts'
import type { Write } from './stored-writes.ts'

export type OutboxItem = {
  readonly key: string
  /** The same for every attempt, so that the backend recognises a repeated one. */
  readonly sendKey: string
  readonly order?: number
  /** Items of one scope are sent one after another. */
  readonly scope: string
  readonly payload: Readonly<Record<string, unknown>>
  readonly at: number
  readonly userId?: string
  readonly state: 'sending' | 'failed'
  readonly problem?: string
  /** The last attempt got no answer, so it may have arrived. */
  readonly lost?: boolean
  /** What the backend answered. */
  readonly posted?: unknown
}

/** An item as it is stored and told to other windows. */
export const itemRecord = z.object({
  key: z.string(),
  sendKey: z.string(),
  order: z.number().optional(),
  scope: z.string(),
  payload: z.record(z.string(), z.unknown()),
  at: z.number(),
  userId: z.string().optional(),
  state: z.enum(['sending', 'failed']),
  problem: z.string().optional(),
  lost: z.boolean().optional(),
})

const COLLECTION = 'offline_outbox'

export function writeOf(item: OutboxItem, createdAt: number): Write {
  const { key, sendKey, scope, payload, at, userId } = item
  const txKey = `${key}:t${createdAt}`
  const row = { txKey, key, sendKey, scope, payload, at, userId }
  return {
    id: randomId(),
    mutationFnName: 'outbox_send',
    mutations: [{ rows: COLLECTION, type: 'insert', key: txKey, set: row }],
    keys: [`${COLLECTION}/${txKey}`],
    idempotencyKey: sendKey,
    createdAt: new Date(createdAt).toISOString(),
    retryCount: 0,
    nextAttemptAt: createdAt,
    metadata: itemRecord.parse(item),
    version: 1,
  }
}

const sentItem = itemRecord
  .pick({ key: true, scope: true, payload: true, order: true, userId: true })
  .extend({ sendKey: z.string().optional(), at: z.number().optional() })
const insertion = z.object({ set: sentItem })

/** The item that a write sends: its metadata, or else the row that it inserts. */
export function itemOf({ metadata, mutations, idempotencyKey }: Write): OutboxItem | undefined {
  const item = sentItem.safeParse(metadata).data ?? insertion.safeParse(mutations[0]).data?.set
  if (!item) return undefined
  return { ...item, sendKey: item.sendKey || idempotencyKey, at: item.at ?? Date.now(), state: 'sending' }
}
