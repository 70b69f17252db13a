import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { SheetConfig } from './sheet-gesture-state.ts'
import type { SheetSide } from './sheet-side.ts'

/** What moves a sheet on the page. Snap points go by their ids. */
export type SheetDriver = {
  readonly open: (id: string, animate: boolean) => void
  readonly close: () => void
  readonly snapTo: (id: string, reason: ChangeReason) => void
  /** Lets the sheet dip towards closing, to say that it doesn't close. */
  readonly nudge: () => void
  /** Follows changed snap points. `force` puts the sheet there at once; `preferred` counts where it has no target. */
  readonly relayout: (force: boolean, preferred: string | undefined) => void
  /** Where the sheet rests or goes to; null once it closes. */
  readonly target: () => string | null
  readonly isMoving: () => boolean
  readonly destroy: () => void
}

/** A motion that the browser plays without a script. */
export type SheetMotion = SettleMotion | TimelineMotion
export type SettleMotion = {
  readonly type: 'settle'
  /** The extent so many milliseconds after the start. */
  readonly extentAt: (elapsed: number) => number
  readonly startTime: number
  readonly duration: number
}
export type TimelineMotion = {
  readonly type: 'timeline'
  readonly timeline: AnimationTimeline
  /** The extent at a part of the timeline, from 0 to 1. */
  readonly extentAt: (progress: number) => number
}

/** What a driver asks of the sheet that it moves, and what it tells. */
export type SheetDriverContext = {
  readonly sheet: HTMLElement
  readonly host: HTMLElement
  readonly side: () => SheetSide
  readonly config: () => SheetConfig
  /** The size of the content along the way of the sheet. */
  readonly size: () => number
  /** Whether the target lies in this sheet, and not in another one inside it. */
  readonly owns: (target: EventTarget | null) => boolean
  /** Whether the press of a mouse or a pen there may drag the sheet. */
  readonly canMouseDrag: (target: EventTarget | null) => boolean
  /** Whether the page behind can be used while the sheet rests there. */
  readonly isInteractive: (id: string) => boolean
  readonly onSnap: (id: string, reason: ChangeReason, event?: Event) => void
  /** Told null when the sheet has closed. */
  readonly onRest: (id: string | null) => void
  readonly onDismiss: (event?: Event) => void
  /** Somebody tried to swipe a sheet away that may not be. */
  readonly onDismissAttempt: (event?: Event) => void
  readonly onDragChange: (isDragging: boolean) => void
  /** The sheet was put at an extent, by no motion. */
  readonly onFrame: (extent: number) => void
  readonly onMotion: (motion: SheetMotion) => void
  /** The running motion starts at another time than was said. */
  readonly onMotionStart: (time: number) => void
}
