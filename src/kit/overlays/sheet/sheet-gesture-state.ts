import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { SheetPhysics } from './sheet-physics.ts'

/** A place where a sheet rests. Extents are the visible pixels of the sheet, from the edge that it comes from. */
export type SheetStop = { readonly id: string; readonly extent: number }

export type SheetConfig = {
  /** Ascending, and never empty. */
  readonly snapPoints: readonly SheetStop[]
  /** The available size along the way of the sheet. */
  readonly dimension: number
  /** A swipe may close the sheet. */
  readonly dismissible: boolean
  /** Scrolling the content down first makes the sheet as large as it gets. */
  readonly expandOnScroll: boolean
  readonly physics: SheetPhysics
}

type Resting = {
  readonly extent: number
  /** The snap point where the sheet rested last; -1 when it was closed. */
  readonly restingIndex: number
}
export type DraggingState = Resting & {
  readonly phase: 'dragging'
  /** Where the pointer was when the sheet had, without any resistance, the extent beside it. */
  readonly anchorY: number
  readonly anchorExtent: number
  readonly lastY: number
  /** The same drag now scrolls the content. */
  readonly isScrollingContent: boolean
}
export type SheetGestureState =
  | (Resting & { readonly phase: 'idle' })
  | (Resting & {
      /** A press that may become anything. */
      readonly phase: 'pending'
      readonly originX: number
      readonly originY: number
      readonly slop: number
    })
  | (Resting & {
      /** The browser scrolls the content. */
      readonly phase: 'scrolling'
      readonly lastY: number
    })
  | DraggingState
  | (Resting & {
      readonly phase: 'settling'
      /** -1 closes the sheet. */
      readonly targetIndex: number
      readonly from: number
      readonly to: number
      readonly velocity: number
      readonly response: number
      readonly dampingRatio: number
      readonly startTime: number
    })

/** Whether scrollable content under the pointer is at its ends, as seen from the edge of the sheet. */
export type ContentScroll = { readonly atStart: boolean; readonly atEnd: boolean }

/**
 * What happens to a sheet. `y` is the pointer's place on the way of the sheet and grows towards its edge, `x` the
 * place across it; an `up` carries the pointer's speed along `y`. Times are those of the page's events.
 */
export type SheetEvent =
  | {
      readonly type: 'down'
      readonly time: number
      readonly x: number
      readonly y: number
      readonly pointer: 'mouse' | 'pen' | 'touch'
    }
  | MoveEvent
  | { readonly type: 'up'; readonly time: number; readonly velocity: number }
  | { readonly type: 'settled' }
  | { readonly type: 'rest'; readonly extent: number }
  | { readonly type: 'snap-to'; readonly time: number; readonly id: string; readonly reason: ChangeReason }
  | { readonly type: 'nudge'; readonly time: number }
  | { readonly type: 'close'; readonly time: number }
export type MoveEvent = {
  readonly type: 'move'
  readonly time: number
  readonly x: number
  readonly y: number
  readonly scroll?: ContentScroll
}

export type SettleEffect = {
  readonly type: 'settle'
  readonly from: number
  readonly to: number
  readonly velocity: number
  readonly response: number
  readonly dampingRatio: number
}
export type SheetEffect =
  | { readonly type: 'move'; readonly extent: number }
  | SettleEffect
  | { readonly type: 'snap'; readonly id: string; readonly reason: ChangeReason }
  | { readonly type: 'dismiss' | 'attempt-dismiss'; readonly reason: ChangeReason }
  | { readonly type: 'scroll'; readonly delta: number }
  | { readonly type: 'fling-scroll'; readonly velocity: number }

export type SheetTransition = { readonly state: SheetGestureState; readonly effects: readonly SheetEffect[] }

export const NO_EFFECTS: readonly SheetEffect[] = []
