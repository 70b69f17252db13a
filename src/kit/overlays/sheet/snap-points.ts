import type { SheetStop } from './sheet-gesture-state.ts'

/**
 * How much of a sheet is seen: a part of the window up to 1, pixels above that, "content" for all of it, or a length
 * such as "20rem", "50%" or "300px".
 */
export type SnapValue = number | string
export type SnapPoint = SheetStop & {
  readonly value: SnapValue
  /** All values that mean this place, as texts. */
  readonly ids: readonly string[]
}

type Sizes = {
  /** What the window has for the sheet. */
  readonly container: number
  readonly content: number
  readonly rootFontSize: number
}

const LENGTH = /^(.+?)(rem|%|px)$/

/** The places where a sheet of this size rests, ascending. Values less than a pixel apart are one place. */
export function resolveSnapPoints(declared: readonly SnapValue[], sizes: Sizes): readonly SnapPoint[] {
  const places = declared
    .map((value, order) => ({ value, order, extent: Math.min(snapExtent(value, sizes), sizes.content) }))
    .filter(({ extent }) => extent > 0)
    .sort((a, b) => a.extent - b.extent)
  const points: (SnapPoint & { readonly order: number })[] = []
  for (const { value, order, extent } of places) {
    const id = String(value)
    const last = points.at(-1)
    if (!last || extent - last.extent >= 1) {
      points.push({ id, value, extent: Math.round(extent * 100) / 100, ids: [id], order })
      continue
    }
    const name = order > last.order ? { id, value, order } : undefined
    points[points.length - 1] = { ...last, ...name, extent: Math.max(last.extent, extent), ids: [...last.ids, id] }
  }
  if (points.length > 0) return points
  return [{ id: 'content', value: 'content', extent: sizes.content, ids: ['content'] }]
}

export const snapIndexOf = (points: readonly SnapPoint[], value: SnapValue | null | undefined): number =>
  points.findIndex(({ ids }) => ids.includes(String(value)))

/** Not a number for a value that means no place. */
function snapExtent(value: SnapValue, { container, content, rootFontSize }: Sizes): number {
  if (typeof value === 'number') return value <= 1 ? value * container : value
  if (value === 'content') return content
  const [, amount, unit] = LENGTH.exec(value) ?? []
  const factor = unit === 'rem' ? rootFontSize : unit === '%' ? container / 100 : 1
  return Number(amount) * factor
}
