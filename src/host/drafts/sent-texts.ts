import { randomId } from '#core/random-id.ts'
import { z } from '#core/zod.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { parseStored } from '#src/outbox/stored-writes.ts'
import { requestNews } from '#src/records/commands/request-news.ts'
import {
  flushDrafts,
  getDraft,
  getSavedDraft,
  isWithin,
  putBefore,
  setDraft,
  takeOut,
  type TextPlace,
} from './drafts.ts'
import { SAVED_AFTER_MS } from './kept-entries.ts'

const PREFIX = 'sent-draft:'

const sentText = z
  .object({
    person: z.string().optional(),
    place: z.string(),
    text: z.string(),
    /** When it left its field, in milliseconds. */
    at: z.number().default(0),
    /** The copy among the saved drafts, which may still be there at the next start. */
    saved: z.string().default(''),
    /** On its way, or in its field again because nobody took it. */
    state: z.enum(['sent', 'back']).default('sent'),
    /** It replaces another text, so that only the newest one counts. */
    replaces: z.boolean().default(false),
    /** It waits in a queue that outlasts the page. */
    isQueued: z.boolean().default(false),
  })
  .readonly()
type SentText = z.infer<typeof sentText>

// The texts that have left their fields, by the id of what each has become. They are in the page's own storage: what a
// page that ends tells the main process may not arrive.
const read = (id: string) => parseStored(sentText, readStored(PREFIX + id))
const keep = (id: string, sent: SentText) => store(PREFIX + id, JSON.stringify(sent))

const returns = createListeners<[id: string]>()
/** Hears of what comes back, so that nobody sends it any more. */
export const onTextReturned = returns.add

/** A text leaves its field. Until somebody has it, it can come back. */
export function sendText(id: string, place: TextPlace, text: string, replaces = false): void {
  endText(id) // the last try
  const saved = getSavedDraft(place)
  const person = currentProfileId()
  keep(id, { person, place, text, at: Date.now(), saved, state: 'sent', replaces, isQueued: false })
  takeOut(place, text)
  flushDrafts()
  setTimeout(() => {
    const sent = read(id)
    if (sent?.saved) keep(id, { ...sent, saved: '' })
  }, SAVED_AFTER_MS)
}

/** Nobody took it: it stands before what was written since, unless that replaces it, too. */
export function returnText(id: string): void {
  const sent = read(id)
  if (sent?.state !== 'sent') return
  const { person, place, text, at, replaces } = sent
  const isNewer = (other: SentText) => other.place === place && other.at > at
  if (replaces && (getDraft(place) || textsThatAre('sent').some(isNewer))) return endText(id)
  putBefore(place, text, person)
  // An answer may have been lost, so it isn't over.
  keep(id, { ...sent, state: 'back' })
  returns.tell(id)
}

requestNews.add((id, news) => {
  if (news === 'done') return endText(id)
  if (news === 'refused') return returnText(id)
  const sent = read(id)
  if (sent) keep(id, { ...sent, isQueued: true })
})

export const hasReturned = (id: string): boolean => read(id)?.state === 'back'

/** Somebody has it, or it was given up. Where it had come back, it leaves the field. */
export function endText(id: string): void {
  const sent = read(id)
  removeStored(PREFIX + id)
  if (sent?.state === 'back') takeOut(sent.place, sent.text)
}

/** The id under which a text is sent. One that came back keeps its own: who has it already takes it for the same. */
export const idFor = (place: TextPlace | undefined, text: string): string =>
  textsThatAre('back').find(sent => sent.place === place && sent.text === text)?.id ?? randomId()

/** How many of this person's texts nobody has yet. */
export const countWaiting = (): number => textsThatAre('sent').length

/** What was sent from a place that is gone is a draft again. */
export function returnTextsOf(place: string): void {
  for (const sent of textsThatAre('sent')) if (isWithin(sent.place, place)) returnText(sent.id)
}

/** After a start: what was lost with the page is a draft again, else its saved copy goes. */
export function settleSentTexts(fateOf: (id: string) => 'storing' | 'stored' | 'lost'): void {
  for (const { id, place, text } of textsThatAre('back')) if (!getDraft(place).includes(text)) removeStored(PREFIX + id)
  for (const { id, ...sent } of textsThatAre('sent')) {
    const fate = sent.isQueued ? 'stored' : fateOf(id)
    if (fate === 'storing') continue
    if (sent.saved && getDraft(sent.place) === sent.saved) setDraft(sent.place, '')
    if (fate === 'lost') returnText(id)
    else keep(id, { ...sent, saved: '' })
    flushDrafts()
  }
}

/** This person's. The newest come first: each goes before what was written after it. */
const textsThatAre = (state: SentText['state']) =>
  storedUnder(PREFIX)
    .flatMap(id => {
      const sent = read(id)
      return sent?.state === state && sent.person === currentProfileId() ? [{ id, ...sent }] : []
    })
    .toSorted((one, other) => other.at - one.at)
