import {
  exceeds,
  isNearly,
  isValidSize,
  lowestSize,
  type PanelConstraints,
  resolvePanelSize,
} from './panel-constraints.ts'

/** The sizes of a group's panels in percent, which make 100. */
export type Layout = readonly number[]
/** Whether each handle stays where it is; the first lies after the first panel. */
export type DisabledHandles = readonly boolean[]

/** Moves a handle: what the panel on one side gains, those on the other give, the nearest first. */
export function moveHandle(
  layout: Layout,
  constraints: readonly PanelConstraints[],
  handle: number,
  delta: number,
  threshold = 0.5,
  disabled: DisabledHandles = [],
): Layout {
  if (isNearly(delta, 0) || handle < 0 || handle > layout.length - 2) return layout
  const gaining = panelAt(layout, constraints, delta > 0 ? handle : handle + 1)
  const giving = givingPanels(layout.length, handle, delta, disabled).map(at => panelAt(layout, constraints, at))
  const room = gaining.limits.max - gaining.size
  const available = giving.reduce((sum, { size, limits }) => sum + Math.max(0, size - lowestSize(limits)), 0)
  const amount = Math.min(Math.abs(delta), room, available)
  const gain = resolvePanelSize(gaining.limits, gaining.size + amount, gaining.size, threshold) - gaining.size
  if (!exceeds(gain, 0)) return layout

  const next = [...layout]
  let taken = 0
  for (const { at, size, limits } of giving) {
    const missing = gain - taken
    if (!exceeds(missing, 0)) break
    let left = Math.min(size, resolvePanelSize(limits, size - missing, size, threshold))
    // A panel that snaps shut may free more than there is room for.
    if (exceeds(taken + size - left, room)) left = Math.min(size, Math.max(limits.min, size - missing))
    next[at] = left
    taken += size - left
  }
  if (!exceeds(taken, 0) || !isValidSize(gaining.size + taken, gaining.limits)) return layout
  next[gaining.at] = gaining.size + taken
  return next
}

function panelAt(layout: Layout, constraints: readonly PanelConstraints[], at: number) {
  return { at, size: layout[at] ?? 0, limits: constraints[at] ?? FREE }
}
const FREE: PanelConstraints = { min: 0, max: 100, collapsible: false, collapsed: 0 }

/** The panels that a handle takes from, as far as the next handle that stays. */
function givingPanels(count: number, handle: number, delta: number, disabled: DisabledHandles): readonly number[] {
  const panels: number[] = []
  if (delta > 0) {
    for (let at = handle + 1; at < count && (at === handle + 1 || !disabled[at - 1]); at++) panels.push(at)
  } else {
    for (let at = handle; at >= 0 && (at === handle || !disabled[at]); at--) panels.push(at)
  }
  return panels
}
