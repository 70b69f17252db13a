import type { SheetMotion } from './sheet-driver.ts'
import { linearEasing, roundTo4 } from './spring.ts'

export type SheetScale = {
  /** Where the sheet rests, ascending. */
  readonly snapExtents: readonly number[]
  /** The last snap point at which the page behind isn't dimmed; -1 when it always is. */
  readonly undimmedIndex: number
}

/** What pages style a sheet by; each from 0 to 1. */
export type SheetProgress = {
  /** How much the page behind is dimmed. */
  readonly dim: number
  /** How much of the sheet is seen. */
  readonly progress: number
  /** How far it is from its second largest place to the largest one. */
  readonly expand: number
}

const FRAME_MS = 1000 / 60
const TIMELINE_STEPS = 60

export function sheetProgress(extent: number, { snapExtents, undimmedIndex }: SheetScale): SheetProgress {
  const largest = snapExtents.at(-1) ?? 1
  const undimmed = snapExtents[undimmedIndex] ?? 0
  return {
    dim: partOf(extent, undimmed, snapExtents[undimmedIndex + 1] ?? undimmed),
    progress: largest <= 0 ? 0 : partOf(extent, 0, largest),
    expand: partOf(extent, snapExtents.at(-2) ?? 0, largest),
  }
}

/** The progress during a motion, as easings that rise from 0 to 1 where it does. */
export function progressEasings(motion: SheetMotion, scale: SheetScale): Readonly<Record<keyof SheetProgress, string>> {
  const isSettle = motion.type === 'settle'
  const length = isSettle ? motion.duration : 1
  const steps = isSettle ? Math.max(1, Math.round(length / FRAME_MS)) : TIMELINE_STEPS
  const samples = Array.from({ length: steps + 1 }, (_, step) =>
    sheetProgress(motion.extentAt((step / steps) * length), scale),
  )
  return {
    dim: linearEasing(samples.map(({ dim }) => dim)),
    progress: linearEasing(samples.map(({ progress }) => progress)),
    expand: linearEasing(samples.map(({ expand }) => expand)),
  }
}

/** How far the extent has come on a way; without a way, whether it is beyond it. */
function partOf(extent: number, from: number, to: number): number {
  if (to <= from) return extent > from ? 1 : 0
  return roundTo4(Math.min(1, Math.max(0, (extent - from) / (to - from))))
}
