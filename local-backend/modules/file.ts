import { constants, isUtf8 } from 'node:buffer'
import { file } from '#modules/file/contract.ts'
import type { File } from '#modules/file/data.ts'
import { downloadFrom, readBytes, removeBytes, storedFile, uploadTo } from '../files/stored-files.ts'
import { recordsOf } from '../records/records.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { snippetOf } from './snippet.ts'

type ByFile = { readonly placeId: string; readonly id: string }

const files = recordsOf(file, 'File')
const finish = files.move<ByFile>((_, { now }) => ({ readyAt: now }))
const remove = files.move<ByFile>((_, { now }) => ({ removedAt: now }))

const MAX_FILES = 200
const MAX_HITS = 50
const SLICE = 16_000

export const fileModule = defineHandlers(file, {
  begin(input, context) {
    const begun = files.create()(input, context)
    return { file: begun, upload: uploadTo(context, { key: begun.id, size: begun.size, type: begun.contentType }) }
  },

  complete(input, context) {
    const known = own(input, context)
    if (known.state === 'uploading') {
      const stored = storedFile(context.store, known.id)
      if (!stored) throw context.refuse('NOT_UPLOADED')
      if (stored.size !== known.size || stored.type !== known.contentType) throw context.refuse('MISMATCH')
    }
    return finish(input, context)
  },

  get: files.get,

  list: ({ placeId, limit = MAX_FILES }, context) => files.list({ placeId, state: 'ready', limit }, context),

  link(input, context) {
    const { id: key, name } = served(input, context)
    return downloadFrom(context, { key, name })
  },

  read({ offset = 0, limit = SLICE, ...input }, context) {
    const { id, name, contentType } = served(input, context)
    const text = textOf(context.store, id)
    if (text === undefined) throw context.refuse('NOT_TEXT')
    const end = offset + limit
    const next = end < text.length ? end : undefined
    return { id, name, contentType, text: text.slice(offset, end), offset, next, totalLength: text.length }
  },

  search({ placeId, query, limit = MAX_HITS }, context) {
    const ready = files.list({ placeId, state: 'ready', limit: Infinity }, context)
    const hits = ready.flatMap(known => {
      const snippet = snippetOf(textOf(context.store, known.id) ?? '', query) ?? snippetOf(known.name, query)
      return snippet === undefined ? [] : { file: known, snippet }
    })
    return hits.slice(0, limit)
  },

  remove(input, context) {
    own(input, context)
    const removed = remove(input, context)
    removeBytes(context, removed.id)
    return removed
  },

  removeAll(input, context) {
    for (const { id } of files.list({ ...input, limit: Infinity }, context)) removeBytes(context, id)
    return files.remove(input, context)
  },
})

/** One that the caller added. */
function own(input: ByFile, context: AnyCaller & Caller<'NOT_YOURS'>): File {
  const known = files.get(input, context)
  if (known.createdBy !== context.userId) throw context.refuse('NOT_YOURS')
  return known
}

function served(input: ByFile, context: AnyCaller & Caller<'NOT_READY' | 'REMOVED'>): File {
  const known = files.get(input, context)
  if (known.state === 'uploading') throw context.refuse('NOT_READY')
  if (known.state === 'removed') throw context.refuse('REMOVED')
  return known
}

function textOf(store: Store, key: string): string | undefined {
  const bytes = readBytes(store, key)
  const isText = bytes && bytes.length <= constants.MAX_STRING_LENGTH && isUtf8(bytes) && !bytes.includes(0)
  return isText ? bytes.toString() : undefined
}
