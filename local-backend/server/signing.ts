import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { z } from '#core/zod.ts'
import type { Change } from './change.ts'
import type { Store } from './store.ts'

const keys = (store: Store) => store.table<string>('signingKeys')

/** Made once for the data file, so that addresses survive a restart. */
export function makeSigningKey({ store }: Change) {
  if (!keys(store).get('own')) keys(store).put('own', randomBytes(32).toString('hex'))
}

/** A text for an address that works without a sign-in: it says what it is good for, and nobody else can make one. */
export function sign(store: Store, value: object, expiresAt: string): string {
  const said = Buffer.from(JSON.stringify({ value, expiresAt })).toString('base64url')
  return `${said}.${hashOf(store, said)}`
}

/** What was signed; nothing when the text is forged, has expired or says something else. */
export function readSigned<S extends z.ZodType>(store: Store, text: string, schema: S): z.output<S> | undefined {
  const [said = '', hash = ''] = text.split('.')
  const [own, given] = [Buffer.from(hashOf(store, said)), Buffer.from(hash)]
  if (own.length !== given.length || !timingSafeEqual(own, given)) return undefined
  const { value, expiresAt } = JSON.parse(Buffer.from(said, 'base64url').toString())
  return Date.parse(expiresAt) > Date.now() ? schema.safeParse(value).data : undefined
}

const hashOf = (store: Store, said: string) =>
  createHmac('sha256', keys(store).get('own') ?? randomBytes(32))
    .update(said)
    .digest('base64url')
