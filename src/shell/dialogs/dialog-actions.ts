import { capabilityRecords } from '#modules/capability/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { botRecords } from '#modules/bot/records.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import type { InviteOptions } from '#modules/member/invite-options.ts'
import { memberRecords } from '#modules/member/records.ts'
import { messageRecords } from '#modules/message/records.ts'
import { moderationRecords } from '#modules/moderation/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { Report } from '#src/forms/report-dialog.tsx'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useRecordsCache } from '#src/records/records-binding.tsx'
import type { RecordsCache } from '#src/records/records-cache.ts'
import { accessChanges, type ChannelAccess, seesChannel } from './places/channel-access.ts'

/** Somebody waits for the outcome: it is there at once, or the command has failed. */
const direct = { direct: true } as const

type ChannelOf = { readonly serverId: string; readonly channelId: string }
type NewChannel = {
  readonly serverId: string
  readonly name: string
  readonly kind: 'text' | 'voice'
  readonly category?: string
}
type Post = { readonly title: string; readonly text: string; readonly tags: readonly string[] }

/** What the application's dialogs do once they are confirmed. */
export type DialogActions = ReturnType<typeof dialogActions>

export const useDialogActions = (): DialogActions => dialogActions(useRecordsCache(), useKeyed())

function dialogActions(records: RecordsCache, keyed: ReturnType<typeof useKeyed>) {
  const channels = () => records.recordsOf(channelRecords).commands
  const chats = () => records.recordsOf(directChatRecords).commands
  const members = () => records.recordsOf(memberRecords).commands
  const servers = () => records.recordsOf(serverRecords).commands

  return {
    createServer: (name: string) =>
      keyed(
        'createServer',
        requestId => settleCommand(servers().create({ name, clientKey: requestId }, { ...direct, requestId })),
        { sent: name },
      ),
    joinServer: (code: string, acceptRules?: boolean) =>
      settleCommand(members().acceptInvite({ code, ...(acceptRules && { acceptRules }) }, direct)),
    removeServer: (id: string) => settleCommand(servers().archive({ id, archived: true }, direct)),

    createChannel: async (fields: NewChannel) => {
      const create = (requestId: string) => settleCommand(channels().create(fields, { ...direct, requestId }))
      return (await keyed('createChannel', create, { sent: fields })).id
    },
    /** `replaces` is the channel as it was. Without it whatever stands there is replaced. */
    renameChannel: async (
      { serverId, channelId: id }: ChannelOf,
      name: string,
      replaces?: object,
      isProject = false,
    ) => {
      const way = { ...direct, replaces }
      if (isProject) await settleCommand(records.recordsOf(projectRecords).commands.rename({ id, name }, way))
      await settleCommand(channels().rename({ id, serverId, name }, way))
    },
    setTopic: ({ serverId, channelId: id }: ChannelOf, topic: string, replaces?: object) =>
      settleCommand(channels().setTopic({ id, serverId, topic }, { ...direct, replaces })),
    /** The empty text takes the channel out of its category. */
    setCategory: ({ serverId, channelId: id }: ChannelOf, category: string) =>
      settleCommand(channels().move({ id, serverId, category: category || null }, direct)),
    setTags: ({ serverId, channelId: id }: ChannelOf, tags: readonly string[], replaces: object) =>
      settleCommand(channels().configure({ id, serverId, tags: [...tags] }, { ...direct, replaces })),
    setSlowMode: ({ serverId, channelId: id }: ChannelOf, slowModeSeconds: number) =>
      settleCommand(channels().configure({ id, serverId, slowModeSeconds }, direct)),
    deleteChannel: ({ serverId, channelId: id }: ChannelOf) =>
      settleCommand(channels().archive({ id, serverId, archived: true }, direct)),

    /** `before` is who could see it so far. Whoever stays keeps seeing it, also when this fails halfway. */
    setAccess: async ({ serverId, channelId }: ChannelOf, before: readonly string[], next: ChannelAccess) => {
      const { commands } = records.recordsOf(capabilityRecords)
      const right = seesChannel(serverId, channelId)
      const { grant, revoke } = accessChanges(before, next)
      for (const subject of grant) await settleCommand(commands.grant({ ...right, subject }, direct))
      await settleCommand(channels().configure({ id: channelId, serverId, private: next.private }, direct))
      for (const subject of revoke) await settleCommand(commands.revoke({ ...right, subject }, direct))
    },

    sendPost: ({ serverId, channelId }: ChannelOf, post: Post) => {
      const said = { placeId: toPlaceId(channelId), text: post.text }
      const send = async (sendId: string) => {
        const { commands } = records.recordsOf(messageRecords)
        const { id } = await settleCommand(commands.send(said, { ...direct, requestId: sendId }))
        const thread = { serverId, parentId: channelId, messageId: id, name: post.title, tags: [...post.tags] }
        const name = (requestId: string) => settleCommand(channels().createThread(thread, { ...direct, requestId }))
        await keyed('createThread', name, { sent: thread })
        return id
      }
      return keyed('send', send, { sent: said })
    },

    leaveServer: (serverId: string) => settleCommand(members().leave({ serverId }, direct)),
    removeMember: (serverId: string, memberId: string) =>
      settleCommand(members().remove({ serverId, memberId }, direct)),
    ban: (serverId: string, memberId: string, reason: string) =>
      settleCommand(members().ban({ serverId, memberId, ...(reason && { reason }) }, direct)),
    makeInvite: async (serverId: string, { hours, maxUses }: InviteOptions) => {
      const wanted = { serverId, hours, ...(maxUses !== null && { maxUses }) }
      const make = (requestId: string) => settleCommand(members().makeInvite(wanted, { ...direct, requestId }))
      return (await keyed('makeInvite', make, { sent: wanted })).code
    },
    reportPerson: (serverId: string, targetUser: string, report: Report) =>
      settleCommand(
        records.recordsOf(moderationRecords).commands.reportPerson({ serverId, targetUser, ...report }, direct),
      ),

    addBotToGroup: (id: string, botId: string) => settleCommand(chats().addBot({ id, botId }, direct)),
    addToGroup: (id: string, people: readonly string[]) =>
      Promise.all(people.map(personId => settleCommand(chats().addMember({ id, personId }, direct)))),
    /** Without a name it is called after its people. */
    renameGroup: (id: string, name: string, replaces?: object) =>
      settleCommand(chats().rename({ id, name: name.trim() || null }, { ...direct, replaces })),
    leaveGroup: (id: string, memberId: string) => settleCommand(chats().removeMember({ id, memberId }, direct)),

    removeEmoji: (id: string, emojiId: string) => settleCommand(servers().removeEmoji({ id, emojiId }, direct)),
    removeBot: (id: string) => settleCommand(records.recordsOf(botRecords).commands.remove({ id }, direct)),
  }
}
