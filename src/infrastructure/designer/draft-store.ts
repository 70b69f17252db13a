import { flushDrafts, getRemembered, remember } from '#src/host/remembered.ts'
import { type DesignDraft, MAX_HISTORY, parseDesignDraft, storedDesignDraft } from '../design/design-draft.ts'

export const designDraftKey = (viewerId: string | undefined, groupId: string) =>
  `infrastructure:v1:${viewerId ?? ''}:${groupId}`

/** The last draft that was read or written: a large design isn't checked again for each key stroke. */
let known: { readonly text: string; readonly draft: DesignDraft | undefined } = { text: '', draft: undefined }

export function readDesignDraft(key: string): DesignDraft | undefined {
  const text = getRemembered(key)
  if (text !== known.text) known = { text, draft: parseDesignDraft(text) }
  return known.draft
}

/** With `now`, it is also saved at once. */
export function writeDesignDraft(key: string, draft: DesignDraft, now = true): void {
  const kept = { ...draft, history: draft.history.slice(-MAX_HISTORY) }
  const text = storedDesignDraft(kept)
  known = { text, draft: kept }
  remember(key, text)
  if (now) flushDrafts()
}
