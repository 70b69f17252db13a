import { Account } from '#modules/account/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

export const accounts = (store: Store) => store.table<Account>('accounts')

/** Who runs the service, by account. */
export const operators = (store: Store) => store.table<true>('operators')

type Wanted = { readonly authId?: string; readonly email?: string; readonly name?: string }

export const findAccount = (store: Store, wanted: Wanted): Account | undefined => accountsLike(store, wanted)[0]

/** Whether somebody else has the name or the address. */
export const isTaken = (store: Store, ownId: string, wanted: Wanted): boolean =>
  accountsLike(store, wanted).some(({ id }) => id !== ownId)

/** Names and addresses are one person's, however they are written. */
function accountsLike(store: Store, { authId, email, name }: Wanted): Account[] {
  const [anyEmail, anyName] = [email?.toLowerCase(), name?.toLowerCase()]
  return [...accounts(store).values()].filter(
    known => known.authId === authId || known.email.toLowerCase() === anyEmail || known.name.toLowerCase() === anyName,
  )
}

type Identity = Pick<Account, 'authId' | 'email' | 'name'> & Partial<Pick<Account, 'id' | 'kind' | 'madeBy'>>

export const newAccount = ({ newId, now }: Change, identity: Identity): Account => ({
  id: newId(),
  kind: 'person',
  status: 'online',
  autoIdle: true,
  dmPublic: true,
  isGuest: isPlaceholder(identity.email),
  createdAt: now,
  updatedAt: now,
  ...identity,
})

/** Keeps an account that fits its contract. Any other would make each later answer about it fail. */
export function putAccount({ store }: Pick<Change, 'store'>, account: Account): Account {
  const fitting = Account.parse(account)
  accounts(store).put(fitting.id, fitting)
  return fitting
}

/** How others see a person. */
export const shownName = ({ displayName, name }: Account) => displayName?.trim() || name

export function nameOf(store: Store, userId: string): string {
  const account = accounts(store).get(userId)
  return account ? shownName(account) : 'Somebody'
}

/** Guests have an address under a domain that can't exist. */
export const isPlaceholder = (email: string) => email.toLowerCase().endsWith('.invalid')
export const isEmail = (text: string) => /^(?=.{1,320}$)[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)
export const isUsername = (text: string) => /^[a-z0-9._-]{1,64}$/.test(text)
