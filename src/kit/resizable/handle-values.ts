import { type DisabledHandles, type Layout, moveHandle } from './move-handle.ts'
import { isNearly, isValidSize, lowestSize, type PanelConstraints } from './panel-constraints.ts'

type Constraints = readonly PanelConstraints[]
type Range = { readonly min: number; readonly max: number }

/** What a handle shows: the size of the panel before it, and how far it can change that. */
export type HandleValue = Range & { readonly panel: string; readonly now: number; readonly disabled: boolean }

/** How far each handle can change the panel before it. */
export function handleRanges(
  layout: Layout,
  constraints: Constraints,
  disabled: DisabledHandles = [],
): readonly Range[] {
  const isPlain = constraints.every((limits, at) => !limits.collapsible && isValidSize(layout[at] ?? 0, limits))
  return isPlain ? plainRanges(layout, constraints, disabled) : triedRanges(layout, constraints, disabled)
}

/** Without panels that snap, the ranges follow from the sizes. */
function plainRanges(layout: Layout, constraints: Constraints, disabled: DisabledHandles): readonly Range[] {
  const ranges: Range[] = []
  /** What the panels from the current one on can give. */
  let spare = 0
  for (let at = constraints.length - 1; at >= 0; at--) {
    const size = layout[at] ?? 0
    const { min, max } = constraints[at] ?? { min: 0, max: 100 }
    const next = constraints[at + 1]
    if (next) {
      const shrinks = Math.min(size - min, next.max - (layout[at + 1] ?? 0))
      ranges.unshift({ min: size - Math.max(0, shrinks), max: size + Math.max(0, Math.min(max - size, spare)) })
    }
    spare = size - min + (disabled[at] ? 0 : spare)
  }
  return ranges
}

const triedRanges = (layout: Layout, constraints: Constraints, disabled: DisabledHandles): readonly Range[] =>
  constraints.slice(0, -1).map((limits, at) => {
    const size = layout[at] ?? 0
    const reach = (target: number) => moveHandle(layout, constraints, at, target - size, 1, disabled)[at] ?? size
    return { min: reach(lowestSize(limits)), max: reach(limits.max) }
  })

/** The panel that a handle shuts and opens. */
export function collapsibleAtHandle(constraints: Constraints, handle: number): number | undefined {
  return [handle, handle + 1].find(panel => constraints[panel]?.collapsible)
}

type KeyStep = {
  readonly vertical: boolean
  readonly rtl: boolean
  readonly step: number
  readonly largeStep: number
  readonly shiftKey: boolean
}

/** How far a key moves a handle, given the panel before it. */
export function keyDelta(
  key: string,
  { vertical, rtl, step, largeStep, shiftKey }: KeyStep,
  panel: { readonly size: number; readonly constraints: PanelConstraints },
): number | undefined {
  if (key === 'Home') return lowestSize(panel.constraints) - panel.size
  if (key === 'End') return panel.constraints.max - panel.size
  const amount = shiftKey ? largeStep : step
  const [more, less] = vertical
    ? ['ArrowDown', 'ArrowUp']
    : rtl
      ? ['ArrowLeft', 'ArrowRight']
      : ['ArrowRight', 'ArrowLeft']
  if (key === more) return amount
  return key === less ? -amount : undefined
}

type LayoutState = {
  readonly layout: Layout
  readonly ids: readonly string[]
  readonly constraints: Constraints
  /** The panel before each handle. */
  readonly handles: { readonly [key: string]: number }
  readonly handleValues: { readonly [key: string]: HandleValue }
}

/** What panels and handles show. A handle whose value stays keeps the object. */
export function layoutValues(state: LayoutState, disabled: DisabledHandles) {
  const { layout, ids, constraints, handles } = state
  const ranges = layout.length === constraints.length ? handleRanges(layout, constraints, disabled) : []
  const handleValues: { [key: string]: HandleValue } = {}
  for (const [key, at] of Object.entries(handles)) {
    const range = ranges[at]
    const panel = ids[at]
    if (!range || panel === undefined) continue
    const value = { ...range, panel, now: layout[at] ?? 0, disabled: disabled[at] ?? false }
    const previous = state.handleValues[key]
    handleValues[key] = previous && isSameValue(previous, value) ? previous : value
  }
  return { sizes: Object.fromEntries(ids.map((id, at) => [id, layout[at] ?? 0])), handleValues }
}

const isSameValue = (a: HandleValue, b: HandleValue) =>
  a.panel === b.panel &&
  a.disabled === b.disabled &&
  isNearly(a.now, b.now) &&
  isNearly(a.min, b.min) &&
  isNearly(a.max, b.max)
