import { isRecord } from '#core/json-schema.ts'
import { parseJson } from './parse-json.ts'

/** Marks that turn the writing direction: behind one of them, "gnp.exe" reads as "exe.png". */
const TURNS = /[\u202A-\u202E\u2066-\u2069]/
const ALL_TURNS = new RegExp(TURNS, 'g')

/** What others call themselves, their places and their files. Texts that people write keep all their marks. */
const NAME = /(?:name|title|display|label|files|attachments)$/i

/**
 * Reads what came from the backend: answers, streams and sockets alike. Its names look like what they are. Nothing when it
 * isn't JSON, or not all of it.
 */
export function readReceived(json: string): unknown {
  const value = parseJson(json)
  return TURNS.test(json) || json.includes('\\u20') ? clean(value, '') : value
}

function clean(value: unknown, field: string): unknown {
  if (typeof value === 'string') return NAME.test(field) ? value.replace(ALL_TURNS, '') : value
  if (Array.isArray(value)) return value.map(item => clean(item, field))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, clean(part, name)]))
}
