import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Change } from '../server/change.ts'
import { timeAfter } from '../server/fields.ts'
import { sign } from '../server/signing.ts'
import type { Store } from '../server/store.ts'

/** What is known of bytes that lie in the folder beside the data file. */
export type StoredFile = { readonly size: number; readonly type: string }

const files = (store: Store) => store.table<StoredFile>('storedFiles')

const ADDRESS_MS = 15 * 60_000

/** Nothing until the bytes have arrived. */
export const storedFile = (store: Store, key: string): StoredFile | undefined => files(store).get(key)

export const readBytes = (store: Store, key: string): Buffer | undefined =>
  files(store).get(key) && readFileSync(pathOf(store, key))

export function writeBytes({ store }: Pick<Change, 'store'>, key: string, bytes: string | Uint8Array, type: string) {
  mkdirSync(store.filesFolder, { recursive: true })
  const path = pathOf(store, key)
  writeFileSync(`${path}.new`, bytes) // the old ones stay until these are whole
  renameSync(`${path}.new`, path)
  files(store).put(key, { size: Buffer.byteLength(bytes), type })
}

export function removeBytes({ store }: Pick<Change, 'store'>, key: string) {
  if (!files(store).get(key)) return
  rmSync(pathOf(store, key), { force: true })
  files(store).remove(key)
}

/** Keys are ids, but some come from a client. */
const pathOf = (store: Store, key: string) => join(store.filesFolder, encodeURIComponent(key).replaceAll('.', '%2E'))

type Expected = StoredFile & { readonly key: string }

/** Where a client sends the bytes: just so many, with PUT. */
export function uploadTo({ store, now }: Pick<Change, 'store' | 'now'>, { key, size, type }: Expected) {
  const expiresAt = timeAfter(now, ADDRESS_MS)
  const path = `/api/files/${sign(store, { do: 'put', key, size, type }, expiresAt)}`
  return { path, method: 'PUT' as const, expiresAt }
}

type Shown = {
  readonly key: string
  readonly name: string
  /** Shown in the browser, without scripts, rather than saved. */
  readonly inline?: boolean
}

/** Where anybody who holds the address gets the bytes for a while. */
export function downloadFrom({ store, now }: Pick<Change, 'store' | 'now'>, { key, name, inline = false }: Shown) {
  const expiresAt = timeAfter(now, ADDRESS_MS)
  return { path: `/api/files/${sign(store, { do: 'get', key, name, inline }, expiresAt)}`, expiresAt }
}
