import { useEffect, useState, useSyncExternalStore } from 'react'
import { z } from '#core/zod.ts'
import type { Message } from '#modules/message/data.ts'
import { callContract, currentProfileId, failureMessage, isNetworkFailure, message } from '#src/backend/backend.ts'
import { createOutbox, type Outbox } from '#src/outbox/outbox.ts'
import type { OutboxItem } from '#src/outbox/outbox-item.ts'
import { errorCode, isTransient } from '#src/records/record-errors.ts'
import { usePersistence } from '#src/records/records-binding.tsx'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'

const Payload = z.object({ placeId: z.string(), text: z.string() })

/** Brings messages to the backend: in order and once, also over a reload. The scope is the channel. */
export function useSendQueue(): Outbox {
  const persistence = usePersistence()
  const { client } = useModulesConnection()
  const [queue] = useState(() =>
    createOutbox({
      namespace: 'chat',
      persistence,
      userId: currentProfileId,
      async send({ sendKey, payload }) {
        const sent = await callContract(client, message, 'send', { ...Payload.parse(payload), clientKey: sendKey })
        return sent.at
      },
      explain: error => ({ problem: failureMessage(error), lost: isNetworkFailure(error) }),
      // The backend names a code for each refusal. Without one it was somebody in between, such as a hotel's sign-in page.
      isTransient: error => isTransient(error) || errorCode(error) === 'INTERNAL',
    }),
  )
  useEffect(() => () => queue.dispose(), [queue])
  return queue
}

type Listed = Pick<Message, 'at' | 'clientKey'>

/** What was written in a channel and isn't among its messages yet. */
export function useUnsent(queue: Outbox, channelId: string, messages: readonly Listed[]): readonly OutboxItem[] {
  useSyncExternalStore(
    listener => queue.subscribe(listener),
    () => queue.version(),
  )
  const items = queue.items().filter(({ scope }) => scope === channelId)
  const listed = new Set(messages.map(({ clientKey }) => clientKey))
  const newest = messages.at(-1)?.at ?? ''
  // Later messages may have pushed it out of the list.
  const isThere = ({ posted, sendKey }: OutboxItem) =>
    listed.has(sendKey) || (typeof posted === 'string' && posted < newest)
  const done = items.filter(item => item.posted !== undefined && isThere(item))
  useEffect(() => queue.removeItems(done.map(({ key }) => key)))
  return items.filter(item => !isThere(item))
}
