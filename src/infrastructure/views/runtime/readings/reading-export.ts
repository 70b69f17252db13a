import { isRecord } from '#core/json-schema.ts'
import { saveBlob } from '#src/lib/save-blob.ts'
import { byteLength } from '../../format/view-fields.ts'
import type { ReadingState } from '../reading.ts'

const MAX_BYTES = 8_000_000
const MAX_NAME = 80

/** They serve the next edit or page, and mean nothing in a file. */
const INTERNAL_FIELDS: ReadonlySet<string> = new Set([
  'appId',
  'resourceId',
  'rowTokens',
  'rowToken',
  'rowId',
  'etag',
  'fingerprint',
  'cursor',
  'previousCursor',
])

type ReadingFile = { readonly filename: string; readonly text: string }

/** The reading that is loaded, as a file. */
export function exportReading(label: string, state: ReadingState | undefined): ReadingFile {
  if (!state?.value || state.loading || state.error !== undefined) {
    throw new Error('Load or refresh this reading before exporting it.')
  }
  const { checkedAt, data, table } = state.value
  if (!Number.isFinite(checkedAt) || checkedAt < 0) {
    throw new Error('This reading has no valid check time. Refresh it before exporting.')
  }
  const file = {
    format: 'quorvex-infrastructure-reading',
    version: 1,
    scope: 'current-reading',
    completeResource: false,
    checkedAt,
    exportedAt: new Date().toISOString(),
    data: isRecord(data) ? Object.fromEntries(Object.entries(data).filter(([key]) => !INTERNAL_FIELDS.has(key))) : data,
    ...(isRecord(data) && Object.hasOwn(data, 'cursor') && { moreAvailable: data.cursor !== null }),
    ...(table && { table }),
  }
  const text = `${JSON.stringify(file, null, 2)}\n`
  if (byteLength(text) > MAX_BYTES) {
    throw new Error('This reading is too large to export. Narrow the selection and refresh.')
  }
  return { filename: readingFileName(label), text }
}

const readingFileName = (label: string) =>
  `reading-${label.replaceAll(/[^a-zA-Z0-9._-]+/g, '-').slice(0, MAX_NAME) || 'data'}-snapshot.json`

export const downloadReadingFile = ({ filename, text }: ReadingFile) =>
  saveBlob(new Blob([text], { type: 'application/json;charset=utf-8' }), filename)
