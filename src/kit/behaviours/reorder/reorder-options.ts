import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { EdgeScrollerOptions } from '#kit/editing/edge-scroller.ts'
import type { ItemLists } from './item-lists.ts'
import type { ReorderEvent } from './reorder-announcement.ts'

/** A move in progress. */
export type ReorderDraft = {
  /** The item that moves. */
  readonly key: string
  /** The list that it was picked up from. */
  readonly from: string
  readonly lists: ItemLists
  /** Whether a pointer drags it. */
  readonly pointer: boolean
}

export type ReorderDetails = {
  readonly reason: ChangeReason
  readonly event?: Event
  readonly key: string
  readonly from: string
  readonly to: string
  readonly index: number
}

export type ReorderOptions<Key extends string = string, DraftKey extends string = string> = {
  /** The state keys of the committed lists and of the move in progress. */
  readonly key: Key
  readonly draft: DraftKey
  /** False when the change was refused. */
  readonly set: (lists: ItemLists, details: ReorderDetails) => boolean
  /** The ids of the lists from left to right. */
  readonly order?: () => readonly string[]
  readonly accepts?: (key: string, list: string) => boolean
  /** Whether the item can't be picked up. */
  readonly disabled?: (key: string) => boolean
  /** Spoken names; an item's is otherwise its text, a list's its id. */
  readonly label?: (key: string) => string | undefined
  readonly listLabel?: (list: string) => string
  readonly message?: (event: ReorderEvent) => string
  /** How what is at the edge scrolls during a drag; false when it doesn't. */
  readonly createAutoScroll?: false | Omit<EdgeScrollerOptions, 'ignore' | 'onScroll'>
}
