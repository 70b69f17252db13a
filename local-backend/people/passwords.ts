import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Store } from '../server/store.ts'

export const MIN_PASSWORD_LENGTH = 8

/** Made cheaply: nobody's real password lies here, and tests sign many people in. */
const COST = { N: 1024 }

/** By account. Who signs in through somebody else's service has none. */
const passwords = (store: Store) => store.table<{ readonly salt: string; readonly hash: string }>('passwords')

export const hasPassword = (store: Store, userId: string) => passwords(store).get(userId) !== undefined

export function setPassword(store: Store, userId: string, password: string) {
  const salt = randomBytes(16).toString('hex')
  passwords(store).put(userId, { salt, hash: hash(password, salt).toString('hex') })
}

export const removePassword = (store: Store, userId: string) => passwords(store).remove(userId)

export function isPassword(store: Store, userId: string, password: string): boolean {
  const known = passwords(store).get(userId)
  return known !== undefined && timingSafeEqual(hash(password, known.salt), Buffer.from(known.hash, 'hex'))
}

const hash = (password: string, salt: string) => scryptSync(password, salt, 32, COST)
