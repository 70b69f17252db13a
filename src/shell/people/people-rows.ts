import type { ReactNode } from 'react'
import type { AvatarMember, BotMood } from '#src/people/avatars/avatar-member.ts'
import type { ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'

/** A person or a bot in the list of who is in a place. */
export type MemberRow = AvatarMember & {
  /** Bots at work are quick. */
  readonly kind?: 'quick' | 'staying'
  readonly note?: string
  /** When an absent person was last here, in milliseconds. */
  readonly seen?: number
  /** Their profile. */
  readonly card?: ReactNode
}

export type PeopleRoom = {
  /** Ids of people. */
  readonly online: readonly string[]
  readonly bots: readonly RoomBot[]
  /** What bots are doing, by their ids. */
  readonly moods?: ReadonlyMap<string, BotMood>
}
type RoomBot = Pick<ChatNativeBot, 'id' | 'name' | 'prompt'> & {
  readonly teammate?: boolean
  /** In its own words. */
  readonly line?: string
  readonly task?: string
}

type PeopleRowsInput = {
  readonly me: { readonly id: string }
  readonly people: readonly ChatNativePerson[]
  readonly room: PeopleRoom | undefined
  readonly personCard: (personId: string) => ReactNode
  readonly botCard: (botId: string, name: string) => ReactNode
}

/** Everybody in a place: first its people, then its bots. */
export function peopleRows({ me, people, room, personCard, botCard }: PeopleRowsInput): MemberRow[] {
  const online = new Set(room?.online).add(me.id)
  const bots = room?.bots.filter(({ teammate }) => !teammate) ?? []
  return [
    ...people.map(person => ({
      ...memberLook(person, { online: online.has(person.id) }),
      id: person.id,
      card: personCard(person.id),
    })),
    ...bots.map(bot => {
      const mood = room?.moods?.get(bot.id)
      const isAtWork = mood !== undefined && AT_WORK.has(mood)
      return {
        name: bot.name,
        bot: true,
        seed: bot.id,
        ...(mood && { mood }),
        kind: isAtWork ? ('quick' as const) : ('staying' as const),
        note: isAtWork ? 'Working' : noteOf(bot),
        card: botCard(bot.id, bot.name),
      }
    }),
  ]
}

const AT_WORK: ReadonlySet<BotMood> = new Set(['thinking', 'replying', 'asking'])

/** Instructions that speak to the bot itself tell others nothing. */
const noteOf = ({ prompt, line, task }: RoomBot) =>
  !task && /^You (?:coordinate|are) /.test(prompt) ? undefined : (line ?? task ?? prompt)

/** Under which a list keeps the row. */
export const keyOfRow = ({ id, seed, name }: MemberRow): string => id ?? seed ?? name

export const isOnline = ({ bot, online }: MemberRow): boolean => !bot && online === true
export const isOffline = ({ bot, online }: MemberRow): boolean => !bot && !online
export const isBot = ({ bot }: MemberRow): boolean => bot === true
