import { z } from '#core/zod.ts'
import { accounts, isPlaceholder } from '../people/accounts.ts'
import { findHandedCode, makeHandedCode, removeHandedCode } from '../people/codes.ts'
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
    const caller = person(ask)
    const { serverId, memberId } = Link.parse(await ask.json())
    const rank = (id: string) => rankOf(members(store, serverId).get(id))
    const account = members(store, serverId).get(memberId) && accounts(store).get(memberId)
    if (!account || account.isGuest || rank(caller) < 2 || rank(caller) <= rank(memberId)) throw notAllowed()
    if (!isPlaceholder(account.email)) throw new Refusal(403, 'HAS_EMAIL', 'They have an email on their account')
    return json({ code: change(() => makeHandedCode(store, memberId)) })
  },

  async 'POST /api/reset'(ask) {
    const { code, password } = Reset.parse(await ask.json())
    if (password.length < MIN_PASSWORD_LENGTH) throw new Refusal(400, 'SHORT', 'That password is too short')
    const account = accounts(store).get(findHandedCode(store, code) ?? '')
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
