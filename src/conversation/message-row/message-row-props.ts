import type { RefObject } from 'react'
import { deepEqual } from '#src/lib/deep-equal.ts'
import type { RowActions } from './row-actions.ts'
import type { RowMessage } from './row-message.ts'

export type MessageRowProps = {
  readonly m: RowMessage
  /** It is the first of its day. */
  readonly newDay?: boolean
  /** It is the first that hasn't been read. */
  readonly unread?: boolean
  /** It goes on with what the same author said just before. */
  readonly continued?: boolean
  /** The bot's changes can be taken back. */
  readonly undoable?: boolean
  /** The bot can try once more. */
  readonly retryable?: boolean
  readonly editing?: boolean
  /** Somebody has jumped to it. */
  readonly flash?: 'on' | 'fading' | false
  /** It mentions this person, who hasn't seen it. */
  readonly unreadMention?: boolean
  readonly onMentionSeen?: (id: string) => void
  /** It is being answered. */
  readonly replying?: boolean
  readonly arrived?: boolean
  readonly threadArrived?: boolean
  readonly embedsArrived?: boolean
  /** Whom an approval waits for. */
  readonly waiting?: string
  // The card that was made from it.
  readonly cardId?: string
  readonly cardProjectId?: string
  readonly cardKey?: string
  readonly cardTitle?: string
  readonly cardStatus?: string
  /** Says which actions there are: the row is drawn again when it changes. */
  readonly can?: string
  readonly act: RefObject<RowActions>
}

/** Whether a row would look the same: messages come as new objects with every answer of the backend. */
export function isSameRow(before: MessageRowProps, next: MessageRowProps): boolean {
  const names = Object.keys(next) as (keyof MessageRowProps)[]
  return names.every(name => name === 'm' || Object.is(before[name], next[name])) && deepEqual(before.m, next.m)
}
