import { isPlainObject } from '#kit/core/state/equality.ts'
import type { z } from '#core/zod.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { REDACTED } from '../components/component-state.ts'

const MAX_DEPTH = 4
const MAX_TEXT = 2000
const MAX_ITEMS = 60
const MAX_FIELDS = 40

type Json = z.core.util.JSONType

/** The value as it can travel. What can't isn't sent in part: a list that would lose an item stays here whole. */
export function cleanFollowValue(value: unknown, depth = 0): Json | undefined {
  if (depth > MAX_DEPTH) return undefined
  if (value === null || typeof value === 'boolean') return value
  if (typeof value === 'string') return value === REDACTED ? undefined : cutText(value, MAX_TEXT)
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined
  if (Array.isArray(value)) {
    const items = value.slice(0, MAX_ITEMS).map(item => cleanFollowValue(item, depth + 1))
    return items.every(item => item !== undefined) ? items : undefined
  }
  if (!isPlainObject(value)) return undefined
  const fields = Object.entries(value)
    .slice(0, MAX_FIELDS)
    .flatMap(([name, field]) => {
      const cleaned = cleanFollowValue(field, depth + 1)
      return cleaned === undefined ? [] : [[name, cleaned] as const]
    })
  return Object.fromEntries(fields)
}
