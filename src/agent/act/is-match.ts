import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { isSameName } from '../finding/words.ts'
import { jsonText } from './json-text.ts'

/** Whether a value is the expected one as a reader would say: "on" is "On", and nothing is an empty text. */
export function isMatch(value: unknown, expected: unknown): boolean {
  const [a, b] = [single(value), single(expected)]
  if (isNothing(a) || isNothing(b)) return isNothing(a) && isNothing(b)
  if (typeof a === 'object' || typeof b === 'object') return jsonText(a) === jsonText(b)
  return isSameName(keyOfValue(a), keyOfValue(b))
}

const single = (value: unknown): unknown => (Array.isArray(value) && value.length === 1 ? value[0] : value)
const isNothing = (value: unknown) =>
  value === null || value === undefined || value === '' || (Array.isArray(value) && value.length === 0)
