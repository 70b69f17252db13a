import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

export const LIVE_TEXTS = 'liveTexts'

/** Markdown that was written past a shared document and has yet to reach it, by the document's room. */
export const liveTexts = (store: Store) => store.table<string>(LIVE_TEXTS)

/** Where people write an output together. What they wrote is kept under this name, too. */
export const roomOf = ({ projectId, id }: { projectId: string; id: string }) => `doc:${projectId}:${id}`

/** Brings those up to date who have the document open: else what they write next would undo it. */
export function passOnText({ store }: Change, output: { projectId: string; id: string }, markdown: string) {
  liveTexts(store).put(roomOf(output), markdown)
}
