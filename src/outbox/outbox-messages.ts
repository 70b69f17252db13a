import { z } from '#core/zod.ts'
import { itemRecord } from './outbox-item.ts'

const item = { scope: z.string(), key: z.string(), sendKey: z.string() }

/** What the windows tell each other. */
const outboxMessage = z.discriminatedUnion('type', [
  z.object({ type: z.literal('upsert'), item: itemRecord }),
  z.object({ type: z.literal('wakeup'), scope: z.string() }),
  z.object({ type: z.literal('done'), ...item, sendKey: z.string().optional(), posted: z.unknown() }),
  z.object({ type: z.literal('failed'), ...item, problem: z.string().optional(), lost: z.boolean().optional() }),
  z.object({ type: z.literal('discard'), scope: z.string(), key: z.string() }),
  z.object({ type: z.literal('clear') }),
])
const stamp = z.object({ sentAt: z.number() })

export type OutboxMessage = z.infer<typeof outboxMessage>

export type OutboxChannel = Pick<BroadcastChannel, 'postMessage' | 'addEventListener' | 'removeEventListener'>

/** Every message carries the time at which it was sent; one of another form is ignored. */
export function listen(channel: OutboxChannel, receive: (message: OutboxMessage, sentAt: number) => void) {
  const hear = ({ data }: MessageEvent<unknown>) => {
    const message = outboxMessage.safeParse(data).data
    const sentAt = stamp.safeParse(data).data?.sentAt
    if (message && sentAt !== undefined) receive(message, sentAt)
  }
  channel.addEventListener('message', hear)
  return () => channel.removeEventListener('message', hear)
}
