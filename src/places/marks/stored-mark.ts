import { isRecord } from '#core/json-schema.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { isMarkIconKey } from './mark-icons.ts'
import { markColors, markOf, type PlaceMark } from './place-mark.ts'

/** Reads a mark as records hold it: an object, its JSON, an icon's key, or `icon:colour`. */
export function parseMark(stored: unknown): PlaceMark | undefined {
  if (isRecord(stored)) return knownMark(stored.icon, stored.color)
  if (typeof stored !== 'string' || !stored) return undefined
  if (stored.startsWith('{')) return parseMark(parseJson(stored))
  return knownMark(...stored.split(':'))
}

/** A mark as records store it; null takes it off. */
export function markText(mark: PlaceMark | undefined): string | null {
  if (!mark?.icon && !mark?.color) return null
  const { icon, color } = mark
  return icon && !color ? icon : JSON.stringify({ icon, color })
}

const knownMark = (icon?: unknown, color?: unknown) =>
  markOf(
    isMarkIconKey(icon) ? icon : undefined,
    markColors.find(known => known === color),
  )
