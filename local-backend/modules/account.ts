import { account } from '#modules/account/contract.ts'
import type { Account } from '#modules/account/data.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { accounts, findAccount, isTaken, newAccount, operators } from '../people/accounts.ts'
import { blocks, isBlocked } from '../people/blocks.ts'
import { notifyPrefsSummary, setNotifyPref } from '../people/notify-prefs.ts'
import { saveAccount } from '../places/acquaintances.ts'
import { endVoices } from '../places/changing-rights.ts'
import { directChats } from '../places/places.ts'
import { tellStatus } from '../places/presence.ts'
import { Refusal } from '../server/endpoint.ts'
import { givenFields } from '../server/fields.ts'
import { defineHandlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { eraseAccount } from './erase-account.ts'
import { checkOperator } from './operator-access.ts'

export const accountModule = defineHandlers(account, {
  upsert({ typed, ...identity }, context) {
    const { store, userId } = context
    const known = findAccount(store, { authId: identity.authId })
    checkOwn(store, userId, known?.id)
    const { email, name } = identity
    if (isTaken(store, known?.id ?? '', { email, name })) throw taken()
    if (known) {
      const emailVerifiedAt = email === known.email ? known.emailVerifiedAt : undefined
      return saveAccount(context, { ...known, email, name, emailVerifiedAt }, 'upserted')
    }
    const displayName = typed && cutText(typed.trim(), 32)
    return saveAccount(context, { ...newAccount(context, identity), displayName }, 'upserted')
  },

  get({ id }, { store, userId, refuse }) {
    const found = accounts(store).get(id)
    if (!found) throw refuse('NOT_FOUND')
    return shownAccount(store, userId, found)
  },

  lookup(wanted, { store, userId, refuse }) {
    if (!wanted.authId && !wanted.email && !wanted.name) throw refuse('EMPTY_LOOKUP')
    const found = findAccount(store, wanted)
    return found ? shownAccount(store, userId, found) : null
  },

  lookupMany: ({ ids }, { store, userId }) =>
    [...new Set(ids)].flatMap(id => {
      const found = accounts(store).get(id)
      return found ? [shownAccount(store, userId, found)] : []
    }),

  setProfile({ id, ...changes }, context) {
    const { store, userId, now, refuse } = context
    checkOwn(store, userId, id)
    const before = accounts(store).get(id)
    if (!before) throw refuse('NOT_FOUND')
    const statusAt = changes.status && changes.status !== before.status ? now : before.statusAt
    const account = saveAccount(context, { ...before, ...givenFields(changes), statusAt }, 'profileUpdated')
    // Both say who sees that they are there.
    if (statusAt !== before.statusAt || account.dmPublic !== before.dmPublic) tellStatus(context, id)
    const replaced = before.avatar !== account.avatar && before.avatar
    return { account, replacedAvatar: replaced || null }
  },

  claim({ id, name, email, displayName }, context) {
    const { store, userId, now, refuse } = context
    checkOwn(store, userId, id)
    const guest = accounts(store).get(id)
    if (!guest) throw refuse('NOT_FOUND')
    if (!guest.isGuest) throw refuse('ALREADY_CLAIMED')
    if (isTaken(store, id, { name })) throw refuse('NAME_TAKEN')
    if (isTaken(store, id, { email })) throw taken()
    const claimed = { ...guest, name, email, isGuest: false, claimedAt: now }
    return saveAccount(context, displayName ? { ...claimed, displayName } : claimed, 'claimed')
  },

  markVerified({ id, email, grantStarter }, context) {
    checkOperator(context)
    const { store, now, refuse } = context
    const known = accounts(store).get(id)
    if (!known) throw refuse('NOT_FOUND')
    const starterAt = known.starterAt ?? (grantStarter ? now : undefined)
    return saveAccount(context, { ...known, email: email ?? known.email, emailVerifiedAt: now, starterAt }, 'verified')
  },

  setBan({ id, banned, reason }, context) {
    checkOperator(context)
    const { store, now, refuse } = context
    const known = accounts(store).get(id)
    if (!known) throw refuse('NOT_FOUND')
    const ban = banned ? { bannedAt: now, banReason: reason } : { bannedAt: undefined, banReason: undefined }
    return saveAccount(context, { ...known, ...ban }, 'banUpdated')
  },

  block({ id, blockedId }, context) {
    const { store, userId, now, refuse, emit } = context
    checkOwn(store, userId, id)
    if (id === blockedId) throw refuse('CANNOT_BLOCK_SELF')
    if (!accounts(store).get(blockedId)) throw refuse('NOT_FOUND')
    const known = blocks(store, id).get(blockedId)
    if (known) return known
    const block = { userId: id, blockedId, createdAt: now }
    blocks(store, id).put(blockedId, block)
    emit('blocked', block)
    tellStatus(context, id) // the other one doesn't see it any more
    for (const { placeId } of directChats(store).values()) endVoices(context, placeId)
    return block
  },

  unblock({ id, blockedId }, context) {
    const { store, userId, now, emit } = context
    checkOwn(store, userId, id)
    const unblocked = { userId: id, blockedId, unblockedAt: now }
    if (!isBlocked(store, id, blockedId)) return unblocked
    blocks(store, id).remove(blockedId)
    emit('unblocked', unblocked)
    tellStatus(context, id)
    return unblocked
  },

  listBlocked({ id }, { store, userId }) {
    checkOwn(store, userId, id)
    return [...blocks(store, id).values()]
  },

  isBlocked({ id, otherId }, { store, userId }) {
    if (userId !== otherId) checkOwn(store, userId, id)
    return { blocked: isBlocked(store, id, otherId) }
  },

  getNotifyPrefs({ id }, { store, userId }) {
    checkOwn(store, userId, id)
    return notifyPrefsSummary(store, id)
  },

  setNotifyPref({ id, ...choice }, context) {
    const { store, userId, refuse } = context
    checkOwn(store, userId, id)
    if (!accounts(store).get(id)) throw refuse('NOT_FOUND')
    return setNotifyPref(context, { userId: id, ...choice })
  },

  remove({ id }, context) {
    checkOperator(context)
    return eraseAccount(context, id, context.userId)
  },
})

/** An address, and what the service notes about somebody, are for that person and for operators. */
function shownAccount(store: Store, userId: string, account: Account): Account {
  if (account.id === userId || operators(store).get(userId)) return account
  const email = `${account.id}@people.invalid`
  const notes = { emailVerifiedAt: undefined, starterAt: undefined, banReason: undefined }
  return { ...account, ...notes, email, hiddenBotModels: undefined }
}

/** Else two people would sign in with one address. */
const taken = () => new Refusal(409, 'EMAIL_TAKEN', 'That name or email already has an account')

/** People change and read what is private of their own account only; operators of any. */
function checkOwn(store: Store, userId: string, id: string | undefined) {
  if (userId !== id) checkOperator({ store, userId })
}
