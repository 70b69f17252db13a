import { z } from '#core/zod.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { handleFromName } from '#src/lib/handle-from-name.ts'
import { eraseAccount } from '../modules/erase-account.ts'
import { accounts, isEmail, isPlaceholder, isTaken, isUsername } from '../people/accounts.ts'
import { makeCode, takeCode, type Mail } from '../people/codes.ts'
import { hasPassword, isPassword, MIN_PASSWORD_LENGTH, setPassword } from '../people/passwords.ts'
import { saveAccount } from '../places/acquaintances.ts'
import { servers } from '../places/places.ts'
import type { MakeChange } from '../server/change.ts'
import { json, Refusal, signInFirst, type Answer, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

const Claim = z.object({ email: z.string(), name: z.string(), password: z.string() })
const Email = z.object({ email: z.string() })
const Verify = z.object({ code: z.string().optional() })
const Deletion = z.object({
  check: z.boolean().optional(),
  send: z.boolean().optional(),
  confirm: z.string().optional(),
  password: z.string().optional(),
  code: z.string().optional(),
})

/** What people do with their own account outside the module commands. The pages word the codes. */
export function accountRoutes(
  store: Store,
  change: MakeChange,
  person: (ask: Ask) => string,
  send: (mail: Mail) => void,
): Routes {
  /** Read after the request's body: the account may change while that arrives. */
  const self = (ask: Ask) => {
    const account = accounts(store).get(person(ask))
    if (!account) throw signInFirst()
    return account
  }

  return {
    async 'POST /api/claim'(ask) {
      const { email, name: typed, password } = Claim.parse(await ask.json())
      const guest = self(ask)
      const name = handleFromName(typed)
      if (!guest.isGuest) throw refuse('INVALID')
      if (!isEmail(email) || isPlaceholder(email)) throw refuse('BAD_EMAIL')
      if (!isUsername(name)) throw refuse('BAD_NAME')
      if (password.length < MIN_PASSWORD_LENGTH) throw refuse('SHORT_PASSWORD')
      if (isTaken(store, guest.id, { name })) throw refuse('NAME_TAKEN')
      if (isTaken(store, guest.id, { email })) throw refuse('EMAIL_TAKEN')
      change(context => {
        const displayName = cutText(typed.trim(), 32)
        const claimed = { ...guest, email, name, displayName, isGuest: false, claimedAt: context.now }
        saveAccount(context, claimed, 'claimed')
        setPassword(store, guest.id, password)
      })
      return json({})
    },

    async 'POST /api/email'(ask) {
      const { email } = Email.parse(await ask.json())
      const account = self(ask)
      if (account.isGuest || !isEmail(email) || isPlaceholder(email)) throw refuse('INVALID')
      if (!isPlaceholder(account.email)) throw refuse('HAS_EMAIL')
      if (isTaken(store, account.id, { email })) throw refuse('EMAIL_TAKEN')
      change(context => saveAccount(context, { ...account, email }, 'upserted'))
      return json({})
    },

    async 'POST /api/verify'(ask) {
      const { code } = Verify.parse(await ask.json())
      const account = self(ask)
      if (isPlaceholder(account.email)) throw refuse('NO_EMAIL')
      if (code === undefined) {
        const made = change(() => makeCode(store, account, 'verify'))
        if (!made) throw refuse('RATE_LIMITED', 429)
        send({ to: account.email, text: `Your code to verify your email is ${made}` })
        return json({})
      }
      // A wrong guess is counted, so it is a change that stays.
      if (!change(() => takeCode(store, account, 'verify', code))) throw refuse('BAD_CODE')
      change(context => {
        const verified = { emailVerifiedAt: context.now, starterAt: account.starterAt ?? context.now }
        saveAccount(context, { ...account, ...verified }, 'verified')
      })
      return json({})
    },

    async 'POST /api/delete-account'(ask) {
      const { check, send: mail, confirm, password = '', code = '' } = Deletion.parse(await ask.json())
      const account = self(ask)
      const proof = account.isGuest ? 'none' : hasPassword(store, account.id) ? 'password' : 'code'
      // One that was closed may be opened again, and needs its owner then.
      const owned = [...servers(store).values()].filter(({ ownerId, archived }) => ownerId === account.id && !archived)
      const kept = owned.map(({ id, name }) => ({ id, name }))

      if (check) return json({ proof, servers: kept })
      if (mail) {
        if (isPlaceholder(account.email)) return no('NO_EMAIL')
        const made = change(() => makeCode(store, account, 'delete'))
        if (!made) throw new Refusal(429, 'RATE_LIMITED', 'A lot of codes were sent this minute. Wait a minute.')
        send({ to: account.email, text: `Your code to delete your account is ${made}` })
        return json({})
      }
      if (confirm !== 'DELETE') return no('CONFIRM')
      if (kept.length > 0) return no('OWNS_SERVERS', { servers: kept })
      if (proof === 'password' && !isPassword(store, account.id, password)) return no('WRONG_PASSWORD')
      if (proof === 'code' && !change(() => takeCode(store, account, 'delete', code))) return no('BAD_CODE')
      change(context => eraseAccount(context, account.id, account.id))
      return json({})
    },
  }
}

const refuse = (code: string, status = 400) => new Refusal(status, code, code)
/** Without a message: the page would show it in place of its own sentence. */
const no = (code: string, more = {}): Answer => json({ code, ...more }, { status: 400 })
