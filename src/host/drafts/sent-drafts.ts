import { z } from '#core/zod.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { parseStored } from '#src/outbox/stored-writes.ts'
import { flushDrafts, getDraft, getSavedDraft, SAVED_AFTER_MS, setDraft } from './drafts.ts'

const PREFIX = 'sent-draft:'

const sentDraft = z.object({
  person: z.string().optional(),
  place: z.string(),
  text: z.string(),
  /** The copy among the saved drafts, which may still be there at the next start. */
  saved: z.string(),
})

/** The queued message that a draft has become. */
export type QueuedMessage = { readonly key: string; readonly stored: Promise<unknown> }

/**
 * Keeps a text that leaves its field, until its message is stored. In the page's own storage: what a page that ends
 * tells the main process may not arrive.
 */
export function keepUntilStored(place: string, text: string, { key, stored }: QueuedMessage): void {
  const kept: z.infer<typeof sentDraft> = { person: currentProfileId(), place, text, saved: getSavedDraft(place) }
  store(PREFIX + key, JSON.stringify(kept))
  void stored.then(() => {
    flushDrafts()
    setTimeout(() => dropSentDraft(key), SAVED_AFTER_MS)
  })
}

export const dropSentDraft = (messageKey: string): void => removeStored(PREFIX + messageKey)

/** After a start: a text is a draft again if its message was lost with the page, else its saved copy goes. */
export function settleSentDrafts(fateOf: (messageKey: string) => 'storing' | 'stored' | 'lost'): void {
  // The newest first: each stands before what was written after it.
  for (const messageKey of storedUnder(PREFIX).toSorted().toReversed()) {
    const fate = fateOf(messageKey)
    const kept = parseStored(sentDraft, readStored(PREFIX + messageKey))
    if (!kept || kept.person !== currentProfileId() || fate === 'storing') continue
    const { place, text, saved } = kept
    const draft = getDraft(place)
    const newer = draft === saved ? '' : draft
    setDraft(place, [fate === 'lost' ? text : '', newer].filter(Boolean).join('\n'))
    flushDrafts()
    dropSentDraft(messageKey)
  }
}
