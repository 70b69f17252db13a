import { useSyncExternalStore } from 'react'
import { consequenceOf } from '#core/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { messageRecords } from '#modules/message/records.ts'
import { BRIEF_COMMAND, CATCH_UP_COMMAND } from '#src/backend/backend.ts'
import { NAMESPACED_COMMAND } from '#src/backend/chat-commands.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { readUploadKey } from '#src/conversation/composer/pending-upload.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { PendingSends } from '../send-queue/use-chat-outbox.ts'
import { runBotCommand } from './bot-commands.ts'
import { buildBrief, buildCatchUp } from './catch-up.ts'
import type { RoomSend, SentFile } from './chat-room.ts'
import type { useCatchUp } from './use-catch-up.ts'
import { atOnce } from './use-message-actions.ts'

const BOT_COMMAND = /^\/bot(?:\s|$)/i

type Place = {
  readonly room: string
  readonly channelId: string | undefined
  readonly placeId: ChatPlaceId | undefined
  readonly bots: readonly ChatNativeBot[]
  /** The time of the newest message on show. */
  readonly newestAt: number
  /** Goes back to the newest messages, where the new one will stand. */
  readonly showLatest: () => void
}

/** Plain words go to the queue at once. Files, GIFs and commands are sent while the person waits. */
export function useSending(pendingSends: PendingSends, place: Place, runCatchUp: ReturnType<typeof useCatchUp>['run']) {
  const { client } = useModulesConnection()
  const { commands } = useRecords(messageRecords)
  const { room, channelId, placeId, bots, newestAt, showLatest } = place
  const { outbox, counts, change, subscribeCounts } = pendingSends
  const isSending = useSyncExternalStore(subscribeCounts, () => (counts.get(channelId ?? '') ?? 0) > 0)

  const sendNow = async ({ text, files = [], replyTo, gif, infrastructureScreen }: RoomSend, to: ChatPlaceId) => {
    const attachments = files.map(toAttachment)
    const message = {
      placeId: to,
      text,
      ...(attachments.length > 0 && { attachments }),
      ...(replyTo && { replyTo }),
      gif,
    }
    const post = (clientKey: string) => resultOf(commands.send({ ...message, clientKey }, atOnce).result)
    const { id } = await outbox.keyed(to, post, { sent: [message, infrastructureScreen] })
    showLatest()
    return id
  }

  const send = async (sent: RoomSend): Promise<string | undefined> => {
    if (channelId === undefined || placeId === undefined) throw new Error("Couldn't send.")
    const { text, files, replyTo, where, gif, infrastructureScreen } = sent
    const isPlain = !files?.length && !gif
    if (isPlain && (!text.trimStart().startsWith('/') || NAMESPACED_COMMAND.test(text))) {
      return onceAgreed(consequenceOf(message.commands.send), async () => {
        const key = outbox.add(channelId, { text, replyTo, after: newestAt, where, infrastructureScreen, placeId })
        showLatest()
        return key
      })
    }
    change(channelId, 1)
    try {
      if (!isPlain) return await sendNow(sent, placeId)
      if (CATCH_UP_COMMAND.test(text)) await runCatchUp(() => buildCatchUp(client, placeId, room, channelId))
      else if (BRIEF_COMMAND.test(text))
        await runCatchUp(async () => ({ text: await buildBrief(client, placeId, text), bullets: [] }))
      else if (BOT_COMMAND.test(text)) await runBotCommand(client, channelId, room, text, bots)
      else return await sendNow(sent, placeId)
      return undefined
    } finally {
      change(channelId, -1)
    }
  }
  const resend = (key: string) => {
    const sending = onceAgreed(consequenceOf(message.commands.send), async () => outbox.retry(key))
    sending.catch(() => {}) // the person has just said no
  }
  return { isSending, send, resend }
}

const toAttachment = ({ key, ...size }: SentFile) => ({ ...readUploadKey(key), ...size })
