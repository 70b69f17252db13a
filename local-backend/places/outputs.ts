import { output as contract } from '#modules/output/contract.ts'
import type { Output, Revision } from '#modules/output/data.ts'
import { readBytes, removeBytes, writeBytes } from '../files/stored-files.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

export const outputs = recordsOf(contract, 'Output')

const versions = (store: Store) => store.table<Revision>('outputVersions')

/** Under this key lie the bytes of an output's version, and what is known of it. */
export const versionKey = ({ id, version }: Pick<Output, 'id' | 'version'>) => `${id} ${version}`

export const revisionOf = (store: Store, output: Pick<Output, 'id' | 'version'>) =>
  versions(store).get(versionKey(output))

export const textOf = (store: Store, output: Pick<Output, 'id' | 'version'>): string =>
  readBytes(store, versionKey(output))?.toString() ?? ''

const TYPES: Readonly<Record<string, string>> = { doc: 'text/markdown', page: 'text/html', file: 'text/plain' }

type Made = Pick<Output, 'projectId' | 'kind' | 'title' | 'createdBy'> & Partial<Output>

/** A link has no bytes. */
export function addOutput(change: Change, fields: Made, bytes?: Buffer, summary?: string): Output {
  const { kind, createdBy } = fields
  const held = bytes && { contentType: TYPES[kind], size: bytes.length }
  const made = outputs.make(change, { ...held, ...fields, updatedBy: createdBy, version: 1 }, 'attached')
  if (bytes) keepVersion(change, made, bytes, summary)
  return made
}

type Written = { readonly title: string; readonly text: string; readonly summary: string | undefined }

/** Gives a doc or page a new version. */
export function writeVersion(change: Change, known: Output, by: string, { title, text, summary }: Written): Output {
  const bytes = Buffer.from(text)
  const next = { title, size: bytes.length, updatedBy: by, version: known.version + 1 }
  const changed = outputs.change(change, known, next, 'updated')
  keepVersion(change, changed, bytes, summary)
  return changed
}

function keepVersion(change: Change, made: Output, bytes: Buffer, summary: string | undefined) {
  const { version, title, updatedBy: editedBy, contentType = '' } = made
  writeBytes(change, versionKey(made), bytes, contentType)
  const revision = { version, title, summary, editedBy, createdAt: change.now, size: bytes.length }
  versions(change.store).put(versionKey(made), revision)
}

export function forgetVersions(change: Change, { id, version: last }: Output) {
  for (let version = 1; version <= last; version++) {
    removeBytes(change, versionKey({ id, version }))
    versions(change.store).remove(versionKey({ id, version }))
  }
}
