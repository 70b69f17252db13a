import { createHash, randomBytes, randomInt } from 'node:crypto'
import type { Store } from '../server/store.ts'

export type Mail = { readonly to: string; readonly text: string }
type Purpose = 'reset' | 'verify' | 'delete'

type Code = {
  readonly code: string
  /** Where it was sent. It says nothing of any other address. */
  readonly email: string
  readonly until: number
  readonly wrong: number
  readonly sentAt: readonly number[]
}

const CODE_MS = 10 * 60_000
/** After so many wrong guesses a code is void. */
const MAX_WRONG = 5
const MAX_PER_MINUTE = 5

const codes = (store: Store) => store.table<Code>('codes')

type Person = { readonly id: string; readonly email: string }

/** A new six-digit code to mail; nothing when too many were asked for within a minute. */
export function makeCode(store: Store, { id, email }: Person, purpose: Purpose): string | undefined {
  const key = `${purpose} ${id}`
  const now = Date.now()
  const lately = codes(store)
    .get(key)
    ?.sentAt.filter(at => at > now - 60_000)
  if (lately && lately.length >= MAX_PER_MINUTE) return undefined
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  codes(store).put(key, { code, email, until: now + CODE_MS, wrong: 0, sentAt: [...(lately ?? []), now] })
  return code
}

/** Whether it is the code that was sent to the person’s address. A code works once. */
export function takeCode(store: Store, { id, email }: Person, purpose: Purpose, code: string): boolean {
  const key = `${purpose} ${id}`
  const known = codes(store).get(key)
  if (!known || known.until < Date.now() || known.wrong >= MAX_WRONG) return false
  // The row stays, so that a right guess doesn't lift the limit on new codes.
  const right = known.code === code && known.email === email
  codes(store).put(key, right ? { ...known, until: 0 } : { ...known, wrong: known.wrong + 1 })
  return right
}

const DAY_MS = 24 * 3_600_000

/** Whose account a code opens, and who made it on which server. */
export type HandedCode = { readonly userId: string; readonly serverId: string; readonly by: string }

/** Codes that an admin hands to somebody who has no e-mail address, by their hash. */
const handedCodes = (store: Store) => store.table<HandedCode & { readonly until: number }>('handedCodes')

/** The only one that works for the person from now on. */
export function makeHandedCode(store: Store, handed: HandedCode): string {
  for (const [hash, { userId }] of handedCodes(store).entries())
    if (userId === handed.userId) handedCodes(store).remove(hash)
  const code = randomBytes(10)
    .toString('hex')
    .toUpperCase()
    .replace(/.{5}(?!$)/g, '$&-')
  handedCodes(store).put(hashOf(code), { ...handed, until: Date.now() + DAY_MS })
  return code
}

export function findHandedCode(store: Store, code: string): HandedCode | undefined {
  const known = handedCodes(store).get(hashOf(code))
  return known && known.until > Date.now() ? known : undefined
}

export const removeHandedCode = (store: Store, code: string) => handedCodes(store).remove(hashOf(code))

/** However it is typed: with or without dashes, in small letters or capitals. */
const hashOf = (code: string) =>
  createHash('sha256')
    .update(code.replace(/[^a-z\d]/gi, '').toUpperCase())
    .digest('hex')
