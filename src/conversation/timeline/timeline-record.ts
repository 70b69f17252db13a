import type { Round } from '#modules/review/data.ts'

/** Something in a place's timeline that isn't a message: a question, a machine in use, a review. */
export type TimelineRecord = {
  readonly kind: TimelineRecordKind
  /** The record's, a mirror row's key, or the thread or connector that it is about. */
  readonly id: string
  /** The project, channel or direct chat that the row stands in. */
  readonly project: string
  /** The record's own place, when it isn't `project`. */
  readonly placeId?: string
  readonly round?: Round
  /** Who switched the connector off. */
  readonly by?: string
}

type TimelineRecordKind =
  | 'ask'
  | 'backgroundMessage'
  | 'machineUse'
  | 'review'
  | 'mirrorRow'
  | 'failedRun'
  | 'connectorOff'
  | 'threadBack'

/** Where something stands in a timeline. */
export type TimelineEntry = {
  readonly kind: TimelineRecordKind
  readonly id: string
  /** In epoch milliseconds. */
  readonly at: number
  /** Where a question was asked. */
  readonly placeId?: string
}
