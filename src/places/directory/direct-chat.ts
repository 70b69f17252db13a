import type { Account } from '#modules/account/data.ts'
import type { Bot } from '#modules/bot/data.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import { type ChatNativePerson, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import type { PlaceMark } from '../marks/place-mark.ts'
import { parseMark } from '../marks/stored-mark.ts'

/** A direct chat as the viewer sees it: with a person, with a bot, or in a group. */
export type ChatNativeDm = {
  readonly id: string
  /** The other person or the bot; of a group the chat itself. */
  readonly user: ChatNativePerson
  /** `named`: somebody gave the group a name. */
  readonly group: { readonly members: readonly ChatNativePerson[]; readonly named: boolean } | null
  readonly bot: boolean
  /** The bot, and the seed of its face when it is known. */
  readonly with?: { readonly id: string; readonly face: string | null }
  readonly archived: boolean
  readonly mark?: PlaceMark
}

export type AccountsById = ReadonlyMap<string, Account>
export type BotsById = ReadonlyMap<string, Pick<Bot, 'name' | 'face'>>

export function toChatNativeDm(
  chat: DirectChat,
  myId: string | undefined,
  accounts: AccountsById,
  bots: BotsById,
): ChatNativeDm {
  const { id, members, name, archived } = chat
  const mark = parseMark(chat.mark)
  const own = { id, archived, ...(mark && { mark }) }
  const others = members.filter(member => member.id !== myId)
  const [other] = others

  const nameOf = (memberId: string) => {
    const account = accounts.get(memberId)
    return account?.displayName || account?.name || bots.get(memberId)?.name || memberId
  }
  const personOf = (memberId: string): ChatNativePerson => {
    const account = accounts.get(memberId)
    return account ? toChatNativePerson(account) : { id: memberId, name: bots.get(memberId)?.name ?? memberId }
  }

  if (others.length === 1 && other?.kind === 'bot') {
    const bot = bots.get(other.id)
    const user = { id: other.id, name: name || bot?.name || nameOf(other.id) }
    return { ...own, user, group: null, bot: true, with: { id: other.id, face: bot?.face ?? null } }
  }
  if (others.length > 1 || name) {
    const user = { id, name: name || others.map(member => nameOf(member.id)).join(', ') || 'Group' }
    const group = { members: members.map(member => personOf(member.id)), named: Boolean(name) }
    return { ...own, user, group, bot: false }
  }
  return { ...own, user: personOf((other ?? members[0])?.id ?? id), group: null, bot: false }
}

export const toChatNativeDms = (
  chats: readonly DirectChat[],
  myId: string | undefined,
  accounts: AccountsById,
  bots: BotsById,
): ChatNativeDm[] =>
  chats.filter(chat => !isSelfChat(chat, myId)).map(chat => toChatNativeDm(chat, myId, accounts, bots))

/** Whether nobody but the viewer is in it. */
export function isSelfChat({ members }: Pick<DirectChat, 'members'>, myId: string | undefined): boolean {
  if (members.length > 1) return myId !== undefined && members.every(({ id }) => id === myId)
  return members.every(({ id, kind }) => kind === 'person' && (myId === undefined || id === myId))
}
