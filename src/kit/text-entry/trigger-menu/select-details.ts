import { eventSource } from '#kit/core/state/change-source.ts'
import { changeDetails } from '#kit/core/state/change.ts'
import type { TokenContent } from '../token-input/token-value.ts'
import type { ArgumentValues, TriggerItem, TriggerMatch, TriggerSelectDetails } from './trigger-rule.ts'

type Choice = {
  readonly item: TriggerItem
  readonly match: TriggerMatch
  readonly arguments: ArgumentValues
  readonly event?: Event
  /** Gives whether the editor took it. */
  readonly write: (content: TokenContent) => boolean
}

/** What `onSelect` gets, and what it made of it. */
export function createSelectDetails({ write, ...choice }: Choice) {
  const { event, match } = choice
  const reason = 'item-press'
  const source = eventSource(reason, event)
  const change = changeDetails({ reason, event }, source)
  let isPrevented = false
  let hasInserted = false
  let pending: PromiseLike<unknown> | undefined
  const details: TriggerSelectDetails = {
    ...choice,
    trigger: match.trigger,
    reason,
    source,
    cancel: change.cancel,
    get canceled() {
      return change.canceled
    },
    insert: content => {
      isPrevented = true
      hasInserted = write(content)
    },
    waitUntil: promise => {
      pending = promise
    },
    preventDefault: () => {
      isPrevented = true
    },
    get defaultPrevented() {
      return isPrevented || change.canceled
    },
  }
  return { details, pending: () => pending, hasInserted: () => hasInserted }
}
