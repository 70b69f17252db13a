import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { moderationRecords } from '#modules/moderation/records.ts'
import { callContract, message as messageContract } from '#src/backend/backend.ts'
import type { Report } from '#src/forms/report-dialog.tsx'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import type { Records } from '#src/records/create-records.ts'
import type { ChatNativeMessage } from '../messages/chat-message.ts'

type ModerationCommands = Records<typeof moderationRecords.contract, typeof moderationRecords.spec>['commands']

type ReportedMessage = Report & {
  /** A server, or `dm:<id>`. */
  readonly room: string
  readonly channelId: string
  readonly messageId: string
  /** The message, when it is on show. */
  readonly message?: ChatNativeMessage
}

/** Reports a message with a copy of what it says now. */
export async function sendMessageReport(
  client: ModuleClient,
  reportMessage: ModerationCommands['reportMessage'],
  { room, channelId, messageId, message, reason, note, toOperator }: ReportedMessage,
) {
  const snapshot = message ? snapshotOf(message) : await readSnapshot(client, messageId, toPlaceId(channelId, room))
  const report = { channelId, messageId, targetUser: snapshot.authorId, reason, toOperator, snapshot }
  const server = room.startsWith('dm:') ? {} : { serverId: room }
  return resultOf(reportMessage({ ...report, ...server, ...(note && { note }) }, { direct: true }).result)
}

const snapshotOf = ({ text, author_id, author_name, created_at, attachments }: ChatNativeMessage) => ({
  text,
  authorId: author_id,
  authorName: author_name || 'Someone',
  at: new Date(created_at).toISOString(),
  files: attachments.map(({ name }) => name),
})

async function readSnapshot(client: ModuleClient, id: string, placeId: ChatPlaceId) {
  const { text, author, authorName, at, attachments } = await callContract(client, messageContract, 'get', {
    id,
    placeId,
  })
  const files = attachments.map(({ name }) => name)
  return { text, authorId: author.id || id, authorName: authorName || 'Someone', at, files }
}
