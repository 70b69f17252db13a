import { clamp } from '#kit/behaviours/numbers/step-grid.ts'

/** Sizes are percentages of the group's length, unless they say otherwise. */
export type SizeValue = number | string
export type PanelProps = {
  readonly defaultSize?: SizeValue
  readonly minSize?: SizeValue
  readonly maxSize?: SizeValue
  /** The size of the panel while it is collapsed. */
  readonly collapsedSize?: SizeValue
  readonly collapsible?: boolean
}
export type PanelConstraints = {
  readonly min: number
  readonly max: number
  readonly collapsible: boolean
  readonly collapsed: number
  readonly initial?: number
}

/** Smaller differences come from calculating. */
const TOLERANCE = 1e-6
const DEFAULT_FONT_PX = 16

export const isNearly = (a: number, b: number): boolean => Math.abs(a - b) < TOLERANCE
export const exceeds = (a: number, b: number): boolean => a > b + TOLERANCE

/** The percentage that a size stands for; nothing when that can't be known. */
export function panelSize(
  size: SizeValue | null | undefined,
  groupLength: number,
  fontSize = DEFAULT_FONT_PX,
): number | undefined {
  if (typeof size !== 'string') return size ?? undefined
  const value = parseFloat(size)
  if (Number.isNaN(value)) return undefined
  const [unit] = /(px|rem)\s*$/.exec(size) ?? []
  if (!unit) return value
  if (groupLength <= 0) return undefined
  const pixels = unit.startsWith('rem') ? value * fontSize : value
  return (pixels / groupLength) * 100
}

export function panelConstraints(props: PanelProps, groupLength: number, fontSize?: number): PanelConstraints {
  const read = (size: SizeValue | undefined) => panelSize(size, groupLength, fontSize)
  const min = clamp(read(props.minSize) ?? 0, 0, 100)
  const initial = read(props.defaultSize)
  return {
    min,
    max: clamp(read(props.maxSize) ?? 100, min, 100),
    collapsible: props.collapsible ?? false,
    collapsed: clamp(read(props.collapsedSize) ?? 0, 0, min),
    ...(initial !== undefined && { initial: clamp(initial, 0, 100) }),
  }
}

export const lowestSize = ({ collapsible, collapsed, min }: PanelConstraints): number => (collapsible ? collapsed : min)

export const isCollapsed = (size: number, { collapsible, collapsed, min }: PanelConstraints): boolean =>
  collapsible && !exceeds(size, collapsed) && exceeds(min, collapsed)

export const isValidSize = (size: number, { min, max, collapsible, collapsed }: PanelConstraints): boolean =>
  (!exceeds(min, size) && !exceeds(size, max)) || (collapsible && isNearly(size, collapsed))

/**
 * The allowed size that is meant. Between its two sizes a collapsible panel changes over at the threshold: 0.5 is half
 * way, and with 1 each step counts.
 */
export function resolvePanelSize(
  constraints: PanelConstraints,
  target: number,
  current: number,
  threshold = 0.5,
): number {
  const { min, max, collapsible, collapsed } = constraints
  if (!exceeds(min, target)) return clamp(target, min, max)
  if (!collapsible) return min
  const gap = min - collapsed
  const isClosed = !exceeds(current, collapsed)
  if (isClosed) return exceeds(target, collapsed + gap * (1 - threshold)) ? min : collapsed
  return exceeds(collapsed + gap * threshold, target) ? collapsed : min
}
