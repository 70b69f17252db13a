import { useEffect, useState } from 'react'
import type { ChatPlaceId } from '#modules/fields.ts'
import { messageRecords } from '#modules/message/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { type ModulesConnection, useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { unasked } from '#src/lib/asked-first.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type ChatQueue, createChatQueue } from './chat-queue.ts'

/** The queue as rooms get it, with what else they share about sending. */
export type PendingSends = Pick<ChatQueue, 'outbox' | 'viewing' | 'isCurrent' | 'registerPlace'> & {
  /** How many messages of a conversation are being sent past the queue. */
  readonly counts: ReadonlyMap<string, number>
  readonly change: (channelId: string, delta: number) => void
  readonly subscribeCounts: (listener: () => void) => () => void
}

/** The whole list that a place begins with: it is followed, and stored, for every place that was open. */
export const newestPage = (placeId: ChatPlaceId) => ({ placeId, limit: 50 })

/** Then newer messages must have pushed it out of the list. */
const LIST_TRIES = 5
const LIST_PAUSE_MS = 500

/** One for each connection, even where React makes things twice: two would wait for each other's lead. */
const queues = new WeakMap<ModulesConnection, ChatQueue & ReturnType<typeof directSends>>()

/** Gives the one queue of the workspace, and ends it with that. */
export function useChatOutbox(): PendingSends {
  const connection = useModulesConnection()
  const messages = useRecords(messageRecords)
  const [queue] = useState(() => {
    const known = queues.get(connection)
    if (known) return known
    const onSettled = async (placeId: ChatPlaceId, messageId: unknown) => {
      const list = messages.views.list(newestPage(placeId))
      // A read that failed, or that began before the message was stored, comes without it.
      for (let tries = 1; tries <= LIST_TRIES; tries++) {
        await list.refresh()
        const rows = list.getSnapshot().data?.items ?? []
        if (rows.some(row => row.type === 'message' && row.message.id === messageId)) return
        await new Promise(resolve => setTimeout(resolve, tries * LIST_PAUSE_MS))
      }
    }
    const made = { ...createChatQueue({ persistence: connection.persistence, onSettled }), ...directSends() }
    queues.set(connection, made)
    return made
  })
  const userId = currentProfileId()

  useEffect(() => {
    // The queue keeps the message and tries again; a second keeper would send it twice.
    // The user agreed when the message went into the queue.
    queue.setPost((message, signal) =>
      unasked(() => resultOf(messages.commands.send(message, { direct: true, signal }).result)),
    )
    queue.setUser(userId)
  }, [queue, messages, userId])
  useEffect(() => {
    queue.setActive(true)
    return () => {
      queue.setActive(false)
      // React may leave and come back within one turn.
      queueMicrotask(() => {
        if (queue.isCurrent()) return
        queues.delete(connection)
        queue.outbox.dispose()
      })
    }
  }, [queue, connection])
  return queue
}

function directSends() {
  const counts = new Map<string, number>()
  const changes = createListeners()
  return {
    counts,
    subscribeCounts: changes.add,
    change(channelId: string, delta: number) {
      counts.set(channelId, (counts.get(channelId) ?? 0) + delta)
      changes.tell()
    },
  }
}
