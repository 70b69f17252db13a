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

type PeopleInput = {
  readonly me: { readonly id: string }
  readonly people: readonly ChatNativePerson[]
  /** Ids of those who are there. */
  readonly online: readonly string[] | undefined
  readonly personCard: (personId: string) => ReactNode
}

export function peopleRows({ me, people, online, personCard }: PeopleInput): MemberRow[] {
  const present = new Set(online).add(me.id)
  return people.map(person => ({
    ...memberLook(person, { online: present.has(person.id) }),
    id: person.id,
    card: personCard(person.id),
  }))
}

type PresentBot = Pick<ChatNativeBot, 'id' | 'name' | 'prompt'> & {
  readonly teammate?: boolean
  /** In its own words. */
  readonly line?: string
  readonly task?: string
}
type BotsInput = {
  readonly bots: readonly PresentBot[] | undefined
  /** What bots are doing, by their ids. */
  readonly moods: ReadonlyMap<string, BotMood> | undefined
  readonly botCard: (botId: string, name: string) => ReactNode
}

export const botRows = ({ bots = [], moods, botCard }: BotsInput): MemberRow[] =>
  bots
    .filter(({ teammate }) => !teammate)
    .map(bot => {
      const { id, name } = bot
      const mood = moods?.get(id)
      const isAtWork = mood !== undefined && AT_WORK.has(mood)
      return {
        name,
        bot: true,
        seed: id,
        ...(mood && { mood }),
        kind: isAtWork ? 'quick' : 'staying',
        note: isAtWork ? 'Working' : noteOf(bot),
        card: botCard(id, name),
      }
    })

const AT_WORK: ReadonlySet<BotMood> = new Set(['thinking', 'replying', 'asking'])

/** Instructions that speak to the bot itself tell others nothing. */
const noteOf = ({ prompt, line, task }: PresentBot) =>
  !task && /^You (?:coordinate|are) /.test(prompt) ? undefined : (line ?? task ?? prompt)

/** Under which a list keeps the row. */
export const keyOfRow = ({ id, seed, name }: MemberRow): string => id ?? seed ?? name

export const isOnline = ({ bot, online }: MemberRow): boolean => !bot && online === true
export const isOffline = ({ bot, online }: MemberRow): boolean => !bot && !online
export const isBot = ({ bot }: MemberRow): boolean => bot === true
