import type { Account } from '#modules/account/data.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import { isGuestEmail } from '#src/lib/guest-email.ts'

/** A person as chats, lists and menus know them. Times are milliseconds. */
export type ChatNativePerson = {
  readonly id: string
  readonly name: string
  /** Only of guests. */
  readonly isGuest?: true
  /** The display name, when there is one. */
  readonly display?: string
  /** The address of the picture. */
  readonly avatar?: string
  readonly status?: Account['status']
  /** The custom status, and when it ends. */
  readonly custom?: string
  readonly customUntil?: number
}

/** The signed-in person. */
export type ChatNativeSelf = ChatNativePerson & {
  readonly email: string
  /** Signed up, but without an address that could be written to. */
  readonly needsEmail: boolean
  readonly dmPublic: boolean
}

export function toChatNativePerson(account: Account): ChatNativePerson {
  const { id, name, isGuest, displayName, avatar, status, customStatus, customUntil } = account
  return {
    id,
    name,
    ...(isGuest && { isGuest }),
    ...(displayName?.trim() && { display: displayName }),
    ...(avatar && { avatar: uploadAddress(avatar) }),
    status,
    ...(customStatus && { custom: customStatus }),
    ...(customUntil && { customUntil: Date.parse(customUntil) }),
  }
}

export const toChatNativeSelf = (account: Account): ChatNativeSelf => ({
  ...toChatNativePerson(account),
  email: account.email,
  needsEmail: !account.isGuest && isGuestEmail(account.email),
  dmPublic: account.dmPublic,
})

const names = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true })

/** The order in which one finds a person. */
export const byShownName = (one: ChatNativePerson, other: ChatNativePerson): number =>
  names.compare(shownName(one), shownName(other))

/** The name under which others know a person. */
export const shownName = ({ display, name }: Pick<ChatNativePerson, 'display' | 'name'>): string =>
  display?.trim() || name
