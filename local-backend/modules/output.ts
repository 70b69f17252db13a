import { output } from '#modules/output/contract.ts'
import type { Output, OutputContent, Revision } from '#modules/output/data.ts'
import { downloadFrom, removeBytes } from '../files/stored-files.ts'
import { passOnText, roomOf } from '../places/live-texts.ts'
import { addOutput, forgetVersions, outputs, revisionOf, textOf, versionKey, writeVersion } from '../places/outputs.ts'
import { checkScope } from '../places/scopes.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'

/** How much of a library one answer lists. */
const PAGE = 200

const ENDINGS: Readonly<Record<string, string>> = { doc: '.md', page: '.html' }

export const outputModule = defineHandlers(output, {
  attach({ content, encoding, summary, url, ...fields }, context) {
    const { userId: createdBy, refuse } = context
    checkScope(context, fields.projectId, 'write')
    if (fields.kind === 'link') {
      if (!url) throw refuse('MISSING_URL')
      return addOutput(context, { ...fields, url, createdBy })
    }
    if (content === undefined) throw refuse('MISSING_CONTENT')
    const bytes = Buffer.from(content, encoding)
    if (encoding === 'base64' && bytes.toString('base64') !== content) throw refuse('BAD_CONTENT')
    return addOutput(context, { ...fields, createdBy }, bytes, summary)
  },

  get: outputs.get,

  read({ version, ...on }, context) {
    const known = editable(on, context)
    const { createdAt, ...revision } = revisionFor(context, known, version)
    const { id, projectId, kind, contentType = '' } = known
    return {
      ...revision,
      id,
      projectId,
      kind,
      contentType,
      content: textOf(context.store, { id, ...revision }),
      updatedAt: createdAt,
    }
  },

  update({ projectId, id, title, content, summary, expectedVersion, source }, context) {
    const known = editable({ projectId, id }, context)
    if (title === undefined && content === undefined) throw context.refuse('NOTHING_TO_CHANGE')
    if ((expectedVersion ?? known.version) !== known.version) throw context.refuse('VERSION_CONFLICT')
    const text = textOf(context.store, known)
    const written = { title: title ?? known.title, text: content ?? text, summary }
    // Every open editor keeps what all of them wrote.
    if (source === 'live' && written.title === known.title && written.text === text) return known
    if (content !== undefined && source === 'api') passOnText(context, known, content)
    return writeVersion(context, known, context.userId, written)
  },

  revisions(on, context) {
    const { id, version: last } = editable(on, context)
    return Array.from(
      { length: last },
      (_, index) => revisionOf(context.store, { id, version: last - index }) ?? [],
    ).flat()
  },

  restore({ version, summary, ...on }, context) {
    const known = editable(on, context)
    const { title } = revisionFor(context, known, version)
    const text = textOf(context.store, { id: known.id, version })
    passOnText(context, known, text)
    return writeVersion(context, known, context.userId, { title, text, summary })
  },

  list: (input, context) => outputs.list({ limit: PAGE, ...input }, context),

  remove(input, context) {
    for (const known of outputs.list(input, context)) {
      forgetVersions(context, known)
      removeBytes(context, roomOf(known))
    }
    return outputs.remove(input, context)
  },

  link(on, context) {
    const known = outputs.get(on, context)
    const { kind, url, title } = known
    if (url) return { path: url }
    return downloadFrom(context, {
      key: versionKey(known),
      name: title + (ENDINGS[kind] ?? ''),
      inline: kind !== 'file',
    })
  },
})

type On = { readonly projectId: string; readonly id: string }
type Editable = Output & Pick<OutputContent, 'kind'>

const isEditable = (known: Output): known is Editable => known.kind === 'doc' || known.kind === 'page'

function editable(on: On, context: AnyCaller & Caller<'NOT_FOUND' | 'NOT_EDITABLE'>): Editable {
  const known = outputs.get(on, context)
  if (!isEditable(known)) throw context.refuse('NOT_EDITABLE')
  return known
}

function revisionFor({ store, refuse }: Caller<'VERSION_NOT_FOUND'>, known: Output, version = known.version): Revision {
  const revision = revisionOf(store, { id: known.id, version })
  if (!revision) throw refuse('VERSION_NOT_FOUND')
  return revision
}
