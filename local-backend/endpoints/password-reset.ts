import { z } from '#core/zod.ts'
import { accounts, isPlaceholder } from '../people/accounts.ts'
import { findHandedCode, type HandedCode, makeHandedCode, removeHandedCode } from '../people/codes.ts'
import { MIN_PASSWORD_LENGTH, setPassword } from '../people/passwords.ts'
import { closeSessions } from '../people/sessions.ts'
import { members, rankOf } from '../places/members.ts'
import type { MakeChange } from '../server/change.ts'
import { json, notAllowed, Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

const Link = z.object({ serverId: z.string(), memberId: z.string() })
const Reset = z.object({ code: z.string(), password: z.string() })

/** A server's owner or admin helps a member without an e-mail address back in. */
export const passwordResetRoutes = (store: Store, change: MakeChange, person: (ask: Ask) => string): Routes => ({
  async 'POST /api/reset-link'(ask) {
    const by = person(ask)
    const { serverId, memberId: userId } = Link.parse(await ask.json())
    const account = helpedAccount(store, { userId, serverId, by })
    if (!account || account.isGuest) throw notAllowed()
    if (!isPlaceholder(account.email)) throw new Refusal(403, 'HAS_EMAIL', 'They have an email on their account')
    return json({ code: change(() => makeHandedCode(store, { userId, serverId, by })) })
  },

  async 'POST /api/reset'(ask) {
    const { code, password } = Reset.parse(await ask.json())
    if (password.length < MIN_PASSWORD_LENGTH) throw new Refusal(400, 'SHORT', 'That password is too short')
    const handed = findHandedCode(store, code)
    // Who made it may have been put out since, and its owner may have become that of the server.
    const account = handed && helpedAccount(store, handed)
    if (!account) throw new Refusal(400, 'BAD_CODE', 'That code doesn’t work')
    if (!isPlaceholder(account.email)) throw new Refusal(400, 'HAS_EMAIL', 'This account has an email')
    change(() => {
      removeHandedCode(store, code)
      closeSessions(store, account.id)
      setPassword(store, account.id, password)
    })
    return json({ email: account.email })
  },
})

/** The account of a member, if whoever helps them back in ranks high enough for that. */
function helpedAccount(store: Store, { userId, serverId, by }: HandedCode) {
  const rank = (id: string) => rankOf(members(store, serverId).get(id))
  const isBanned = accounts(store).get(by)?.bannedAt !== undefined
  const mayHelp =
    !isBanned && rank(by) >= 2 && rank(by) > rank(userId) && members(store, serverId).get(userId)?.kind === 'person'
  return mayHelp ? accounts(store).get(userId) : undefined
}
