import { clamp } from '#kit/behaviours/numbers/step-grid.ts'
import { type DisabledHandles, type Layout, moveHandle } from './move-handle.ts'
import {
  exceeds,
  isCollapsed,
  isNearly,
  isValidSize,
  type PanelConstraints,
  resolvePanelSize,
} from './panel-constraints.ts'

type Constraints = readonly PanelConstraints[]

export const isSameLayout = (a: Layout, b: Layout): boolean =>
  a.length === b.length && a.every((size, at) => isNearly(size, b[at] ?? 0))

const sumOf = (sizes: Layout) => sizes.reduce((sum, size) => sum + size, 0)

/** The nearest layout that the panels allow. It makes 100 even where that breaks a limit. */
export function normalizeLayout(layout: Layout, constraints: Constraints): Layout {
  const sum = sumOf(layout)
  const scale = exceeds(sum, 0) ? 100 / sum : 1
  const next = constraints.map((limits, at) => {
    const size = (layout[at] ?? 0) * scale
    return resolvePanelSize(limits, size, size)
  })
  let rest = 100 - sumOf(next)
  const give = (at: number, size: number) => {
    rest -= size - (next[at] ?? 0)
    next[at] = size
  }
  for (const [at, limits] of constraints.entries()) {
    if (isNearly(rest, 0)) break
    const size = next[at] ?? 0
    if (!isCollapsed(size, limits)) give(at, clamp(size + rest, limits.min, limits.max))
  }
  if (isNearly(rest, 0)) return next
  const last = (fits: (size: number, limits: PanelConstraints) => boolean) =>
    constraints.findLastIndex((limits, at) => fits(next[at] ?? 0, limits))
  const found = [
    last((size, limits) => isValidSize(size + rest, limits)),
    last((size, limits) => !isCollapsed(size, limits)),
  ].find(at => at >= 0)
  const taker = found ?? next.length - 1
  if (taker >= 0) give(taker, (next[taker] ?? 0) + rest)
  return next
}

/** Panels without a size of their own share what the others leave. */
export function initialLayout(constraints: Constraints): Layout {
  const left = Math.max(0, 100 - sumOf(constraints.map(({ initial = 0 }) => initial)))
  const others = constraints.filter(({ initial }) => initial === undefined).length
  return normalizeLayout(
    constraints.map(({ initial }) => initial ?? left / others),
    constraints,
  )
}

/** The layout of another set of panels: those that were there keep their proportions. */
export function carryOverLayout(
  previousIds: readonly string[],
  previous: Layout,
  ids: readonly string[],
  constraints: Constraints,
): Layout {
  const known = ids.map(id => {
    const at = previousIds.indexOf(id)
    return at < 0 ? undefined : previous[at]
  })
  if (known.every(size => size === undefined)) return initialLayout(constraints)
  const news = ids.map((_, at) => (known[at] === undefined ? (constraints[at]?.initial ?? 100 / ids.length) : 0))
  const left = Math.max(0, 100 - sumOf(news))
  const total = sumOf(known.map(size => size ?? 0)) || 1
  return normalizeLayout(
    known.map((size, at) => (size === undefined ? (news[at] ?? 0) : (size / total) * left)),
    constraints,
  )
}

/** Brings one panel as near to the size as moving one of the handles beside it can. */
export function resizePanelTo(
  layout: Layout,
  constraints: Constraints,
  panel: number,
  target: number,
  threshold = 0.5,
  disabled: DisabledHandles = [],
): Layout {
  const delta = target - (layout[panel] ?? 0)
  const distance = (next: Layout) => Math.abs(target - (next[panel] ?? 0))
  let best = layout
  for (const [handle, way] of [
    [panel, delta],
    [panel - 1, -delta],
  ] as const) {
    if (handle < 0 || disabled[handle]) continue
    const next = moveHandle(layout, constraints, handle, way, threshold, disabled)
    if (exceeds(distance(best), distance(next))) best = next
  }
  return best
}
