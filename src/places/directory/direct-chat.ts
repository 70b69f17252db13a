import type { Account } from '#modules/account/data.ts'
import type { Bot } from '#modules/bot/data.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import { type ChatNativePerson, shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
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

/** Between two people, whatever the chat is called. */
export const isPair = ({ group }: ChatNativeDm): boolean => !group || group.members.length === 2

/** As their messages call them. */
export const DELETED = 'Deleted user'

type Member = DirectChat['members'][number]

export type AccountsById = ReadonlyMap<string, Account>
export type BotsById = ReadonlyMap<string, Pick<Bot, 'name' | 'face'>>

export function toChatNativeDm(
  chat: DirectChat,
  myId: string | undefined,
  accounts: AccountsById,
  bots: BotsById,
  missingName = DELETED,
): ChatNativeDm {
  const { id, members, name, archived } = chat
  const mark = parseMark(chat.mark)
  const own = { id, archived, ...(mark && { mark }) }
  const others = members.filter(member => member.id !== myId)
  const [other] = others

  const nameOf = ({ id: memberId, kind }: Member) => {
    const account = accounts.get(memberId)
    const unknown = kind === 'person' ? missingName : memberId
    return (account && shownName(toChatNativePerson(account))) || bots.get(memberId)?.name || unknown
  }
  const personOf = (member: Member): ChatNativePerson => {
    const account = accounts.get(member.id)
    return account ? toChatNativePerson(account) : { id: member.id, name: nameOf(member) }
  }

  if (others.length === 1 && other?.kind === 'bot') {
    const bot = bots.get(other.id)
    const user = { id: other.id, name: name || bot?.name || nameOf(other) }
    return { ...own, user, group: null, bot: true, with: { id: other.id, face: bot?.face ?? null } }
  }
  // Alone in a chat, the user can't call or block anybody, but can add people.
  if (!other || others.length > 1 || name) {
    const user = { id, name: name || others.map(nameOf).join(', ') || 'Group' }
    const group = { members: members.map(personOf), named: Boolean(name) }
    return { ...own, user, group, bot: false }
  }
  return { ...own, user: personOf(other), group: null, bot: false }
}

export const toChatNativeDms = (
  chats: readonly DirectChat[],
  myId: string | undefined,
  accounts: AccountsById,
  bots: BotsById,
  missingName?: string,
): ChatNativeDm[] =>
  chats
    .filter(chat => !isSelfChat(chat, myId) || hasContent(chat))
    .map(chat => toChatNativeDm(chat, myId, accounts, bots, missingName))

/** What people wrote stays when the others have left. */
const hasContent = ({ name, lastActivityAt }: DirectChat) => name !== undefined || lastActivityAt !== undefined

/** Whether nobody but the viewer is in it. */
export function isSelfChat({ members }: Pick<DirectChat, 'members'>, myId: string | undefined): boolean {
  if (members.length > 1) return myId !== undefined && members.every(({ id }) => id === myId)
  return members.every(({ id, kind }) => kind === 'person' && (myId === undefined || id === myId))
}
