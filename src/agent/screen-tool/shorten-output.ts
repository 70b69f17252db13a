import { isRecord } from '#core/json-schema.ts'

/** How long texts, and how long lists and objects may be: ever shorter, until the answer fits. */
const ROUNDS = [
  [4096, 128],
  [1024, 64],
  [256, 32],
  [64, 16],
  [16, 8],
] as const
const LEAST_LIMIT = 256
const MESSAGE_LENGTH = 64
/** What an answer can least do without. */
const FIRST_KEYS = ['result', 'ok', 'error', 'step', 'steps', 'changes']

/** The value as JSON that is no longer than the limit: whole, or with parts left out that it tells of. */
export function shortenScreenOutput(value: unknown, limit: number): string {
  if (limit < LEAST_LIMIT) throw new RangeError('Screen output needs at least 256 characters.')
  const whole = JSON.stringify(value)
  if (whole.length <= limit) return whole
  const data: unknown = JSON.parse(whole)
  for (const [textLimit, itemLimit] of ROUNDS) {
    const text = JSON.stringify(shorten(data, textLimit, itemLimit))
    if (text.length <= limit) return text
  }
  const text = JSON.stringify(outcomeOf(data))
  return text.length <= limit ? text : JSON.stringify(barestOutcomeOf(data))
}

function shorten(value: unknown, textLimit: number, itemLimit: number): unknown {
  const inside = (inner: unknown) => shorten(inner, textLimit, itemLimit)
  if (typeof value === 'string' && value.length > textLimit) {
    return { text: cutText(value, textLimit), shortened: true, totalCharacters: Array.from(value).length }
  }
  if (Array.isArray(value)) {
    const items = value.slice(0, itemLimit).map(inside)
    return value.length > itemLimit ? { items, omittedItems: value.length - itemLimit } : items
  }
  if (!isRecord(value)) return value
  const keys = Object.keys(value)
  const pick = (kept: readonly string[]) => Object.fromEntries(kept.map(key => [key, inside(value[key])]))
  if (keys.length <= itemLimit) return pick(keys)
  const first = FIRST_KEYS.filter(key => Object.hasOwn(value, key))
  const ordered = [...first, ...keys.filter(key => !first.includes(key))]
  return { entries: pick(ordered.slice(0, itemLimit)), omittedEntries: keys.length - itemLimit }
}

/** Never half a character. */
function cutText(text: string, length: number): string {
  const isSplit = /[\uD800-\uDBFF]/.test(text.charAt(length - 1))
  return text.slice(0, isSplit ? length - 1 : length)
}

function outcomeOf(data: unknown) {
  const { ok, error } = outcomeFields(data)
  return {
    result: { ...(ok !== undefined && { ok }), ...(error !== undefined && { error: shortError(error) }) },
    output: { shortened: true, omittedDetails: true, note: 'Read a specific control for more detail.' },
  }
}

function barestOutcomeOf(data: unknown) {
  const { ok, error } = outcomeFields(data)
  return {
    result: { ...(ok !== undefined && { ok }), ...(error !== undefined && { error: true }) },
    output: { shortened: true, omittedDetails: true },
  }
}

function outcomeFields(data: unknown): { readonly ok?: boolean; readonly error?: unknown } {
  const result = ownValue(data, 'result')
  const ok = ownValue(result, 'ok')
  return { error: ownValue(result, 'error') ?? ownValue(data, 'error'), ...(typeof ok === 'boolean' && { ok }) }
}

function shortError(error: unknown) {
  const text = typeof error === 'string' ? error : ownValue(error, 'message')
  const step = ownValue(error, 'step')
  const message = typeof text === 'string' && text ? cutText(text, MESSAGE_LENGTH) : 'Tool reported an error.'
  return { message, ...(typeof step === 'number' && { step }) }
}

const ownValue = (value: unknown, key: string): unknown =>
  isRecord(value) && Object.hasOwn(value, key) ? value[key] : undefined
