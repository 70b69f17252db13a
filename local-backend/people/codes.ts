import { randomInt } from 'node:crypto'
import type { Store } from '../server/store.ts'

export type Mail = { readonly to: string; readonly text: string }
export type Purpose = 'reset' | 'verify' | 'delete'

type Code = {
  readonly code: string
  readonly until: number
  readonly wrong: number
  readonly sentAt: readonly number[]
}

const CODE_MS = 10 * 60_000
/** After so many wrong guesses a code is void. */
const MAX_WRONG = 5
const MAX_PER_MINUTE = 5

const codes = (store: Store) => store.table<Code>('codes')

/** A new six-digit code; nothing when too many were asked for within a minute. */
export function makeCode(store: Store, userId: string, purpose: Purpose): string | undefined {
  const key = `${purpose} ${userId}`
  const now = Date.now()
  const lately =
    codes(store)
      .get(key)
      ?.sentAt.filter(at => at > now - 60_000) ?? []
  if (lately.length >= MAX_PER_MINUTE) return undefined
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  codes(store).put(key, { code, until: now + CODE_MS, wrong: 0, sentAt: [...lately, now] })
  return code
}

/** Whether it is the code. A code works once. */
export function takeCode(store: Store, userId: string, purpose: Purpose, code: string): boolean {
  const key = `${purpose} ${userId}`
  const known = codes(store).get(key)
  if (!known || known.until < Date.now() || known.wrong >= MAX_WRONG) return false
  if (known.code !== code) {
    codes(store).put(key, { ...known, wrong: known.wrong + 1 })
    return false
  }
  codes(store).remove(key)
  return true
}
