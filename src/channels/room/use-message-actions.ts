import { consequenceOf } from '#core/contract.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { ask } from '#modules/ask/contract.ts'
import { botChat } from '#modules/bot-chat/contract.ts'
import { channelRecords } from '#modules/channel/records.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import type { Message } from '#modules/message/data.ts'
import { messageRecords } from '#modules/message/records.ts'
import { callContract, currentProfileId, failureMessage, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { onceAgreed } from '#src/lib/asked-first.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import { errorCode } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { dismissBot } from './bot-commands.ts'
import type { ChatRoom } from './chat-room.ts'
import type { PlaceHistory } from './place-history.ts'

type Actions = Pick<
  ChatRoom,
  'edit' | 'remove' | 'removeEmbeds' | 'react' | 'pin' | 'stop' | 'undo' | 'retry' | 'decide' | 'dismiss'
>

/** The person waits for the outcome, so nothing is stored to be sent later. */
export const atOnce = { direct: true } as const

const hasReacted = ({ reactions }: Message, emoji: string, person: string): boolean =>
  reactions.some(known => known.emoji === emoji && known.users.includes(person))

/** The message with a person's reaction, or without it. */
function withReaction(message: Message, emoji: string, person: string, isThere: boolean): Message {
  if (hasReacted(message, emoji, person) === isThere) return message
  const { reactions } = message
  const { users = [] } = reactions.find(known => known.emoji === emoji) ?? {}
  const changed = { emoji, users: isThere ? [...users, person] : users.filter(id => id !== person) }
  const all =
    users.length > 0 ? reactions.map(known => (known.emoji === emoji ? changed : known)) : [...reactions, changed]
  return { ...message, reactions: all.filter(reaction => reaction.users.length > 0) }
}

/** What can be done with the messages of a place. Their new form shows wherever in its history they stand. */
export function useMessageActions(placeId: ChatPlaceId | undefined, history: PlaceHistory | undefined): Actions {
  const { client } = useModulesConnection()
  const { commands } = useRecords(messageRecords)
  const channels = useRecords(channelRecords).commands

  const restore = async (id: string) => {
    try {
      history?.takeAnswer(await resultOf(commands.restore({ id, placeId }, atOnce).result))
    } catch (error) {
      const isTooLate = errorCode(error) === 'NOT_FOUND'
      defaultToaster.error(isTooLate ? "It's too late to bring that message back" : failureMessage(error))
    }
  }
  const remove = async (id: string) => {
    await resultOf(commands.remove({ id, placeId }, atOnce).result)
    history?.drop(id)
    defaultToaster('Message deleted', { action: { label: 'Undo', onAction: () => void restore(id) } })
  }
  return {
    remove,
    undo: remove,
    async edit(id, text) {
      history?.takeAnswer(await resultOf(commands.edit({ id, placeId, text }, atOnce).result))
    },
    async removeEmbeds(id) {
      const cleared = { id, placeId, embeds: [], suppress: true }
      history?.takeAnswer(await resultOf(commands.setEmbeds(cleared, atOnce).result))
    },
    async react(id, emoji) {
      const me = currentProfileId() ?? ''
      const reacted = (isThere: boolean) => (known: Message) => withReaction(known, emoji, me, isThere)
      const before = history?.find(id)
      // At once: who sees nothing presses again, which takes the reaction back.
      const settle = history?.show(id, reacted(!before || !hasReacted(before, emoji, me)))
      try {
        const answer = await resultOf(commands.react({ id, placeId, emoji }, atOnce).result)
        settle?.(reacted(hasReacted(answer, emoji, me)))
      } catch (error) {
        settle?.()
        throw error
      }
    },
    async pin(messageId, pinned) {
      await resultOf(channels.pin({ messageId, placeId, pinned }, atOnce).result)
    },

    stop: () =>
      onceAgreed(consequenceOf(botChat.commands.stop), async () => {
        if (placeId === undefined) return
        const chats = await callContract(client, botChat, 'listForPlace', { placeId, limit: 20 })
        const talking = chats.filter(({ state }) => state === 'talking')
        // An answer that a bot gives alone comes to its end by itself.
        if (talking.length === 0) throw new Error('This answer can’t be stopped.')
        await Promise.all(talking.map(({ id }) => callContract(client, botChat, 'stop', { id })))
      }),
    retry: id =>
      onceAgreed(consequenceOf(message.commands.send), async () => {
        const { replyTo } = await callContract(client, message, 'get', { id, placeId })
        if (replyTo === undefined || placeId === undefined) return
        const question = await callContract(client, message, 'get', { id: replyTo, placeId }).catch(() => undefined)
        if (question?.text) await callContract(client, message, 'send', { placeId, text: question.text })
      }),
    async decide(_, approvalKey, yes) {
      await callContract(client, ask, 'answer', { id: approvalKey, values: [yes ? 'yes' : 'no'] })
    },
    async dismiss(bot: ChatNativeBot) {
      await dismissBot(client, placeId ?? `channel:${bot.channel_id}`, bot)
    },
  }
}
