import { watchChanges } from '#kit/core/state/watch-changes.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { createAgent } from '../tools/create-agent.ts'
import { applyFollowChange, applyFollowUi, closeOthers } from './apply-ui.ts'
import { captureFollowUi, describeFollowChange } from './capture-ui.ts'
import type { FollowUiEntry } from './follow-messages.ts'
import { isHiddenFromFollow } from './followed-components.ts'

// From then on the page keeps account of its components, so this is loaded once somebody follows.

/** Shows what a leader shows. Whatever they say, it changes nothing that a person must agree to or that would be saved. */
export const followAgent = createAgent({
  // What the leader opens may stand at the end of a long page.
  maxRecords: Infinity,
  allow: record => record.confirm === undefined && !isHiddenFromFollow(record),
})

export const captureUi = () => captureFollowUi(followAgent)
export const applyUi = (entries: readonly FollowUiEntry[], signal: AbortSignal, isDialogInLayout?: boolean) =>
  applyFollowUi(followAgent, entries, signal, isDialogInLayout)
/** Sections lie in the page and stay as they are. */
export const closeOverlays = (signal: AbortSignal) => closeOthers(followAgent, [], signal, 'collapsible')
export const applyChange = (change: FollowUiEntry, signal: AbortSignal) =>
  applyFollowChange(followAgent, change, signal)

export function watchUi(listener: (change: FollowUiEntry) => void, isWanted: () => boolean): Stop {
  return watchChanges(
    change => {
      const entry = isWanted() ? describeFollowChange(change, followAgent.snapshot) : undefined
      if (entry) listener(entry)
    },
    { live: true },
  )
}
