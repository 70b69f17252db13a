import { useCallback } from 'react'
import type { AvatarMember, BotMood } from '#src/people/avatars/avatar-member.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { useWorkerAuthor } from '#src/people/looks/worker-author.tsx'
import type { ChatNativeMessage } from './chat-message.ts'

/** A bot that hasn't been heard of for so long isn't working any more. */
const STALE_MS = 180_000

const moods: Readonly<Partial<Record<string, BotMood>>> = {
  thinking: 'thinking',
  streaming: 'replying',
  error: 'error',
}

/** What the bot's face shows beside its message. */
export function botMood({ kind, data, created_at }: ChatNativeMessage): BotMood | undefined {
  if (kind !== 'bot') return undefined
  const { status, beat = 0, parts } = data
  if (status === 'thinking' || status === 'streaming') {
    if (Date.now() - Math.max(beat, created_at) > STALE_MS) return undefined
    if (parts.some(part => part.type === 'approval' && part.status === 'pending')) return 'asking'
  }
  return moods[status]
}

/** Whether a bot still writes the message. One that asks for something waits for people. */
export const isAtWork = (message: ChatNativeMessage): boolean =>
  ['thinking', 'replying'].includes(botMood(message) ?? '')

export type MessageAuthorLook = (message: ChatNativeMessage) => AvatarMember

/** Draws whoever wrote a message: a person, a bot, or a worker of a project. */
export function useMessageAuthor(): MessageAuthorLook {
  const personLook = useMemberLook()
  const workerLook = useWorkerAuthor()
  return useCallback(
    message => {
      const { kind, data, author_id, author_name } = message
      if (kind !== 'bot') return personLook(author_id, author_name)
      const bot = { name: author_name, bot: true, seed: author_id, mood: botMood(message) }
      return workerLook(author_id, data) ?? bot
    },
    [personLook, workerLook],
  )
}
