import { randomId } from '#core/random-id.ts'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { writtenField } from '#src/lib/steps.ts'
import { dropText, findTexts, keepText, subscribeTexts, type TextRecord } from './text-records.ts'

/**
 * Where a text belongs. What is written into a conversation has the conversation's id. Every other text has a name that
 * is unique by itself, after the place that it goes with.
 */
export type TextPlace = string

/** Of texts that belong to no place, such as those about oneself. */
export const MINE = 'me'

/** Such as a card's comment in its project, or a message of a conversation that is being edited. */
export const textIn = (place: string, name: string): TextPlace => `${place}/${name}`

export const editPlace = (conversation: string, messageId: string): TextPlace =>
  textIn(conversation, `edit:${messageId}`)

/** Also a card's comment is within the card. */
export const isWithin = (text: TextPlace, place: string): boolean =>
  text.startsWith(place) && ['', '/', ':'].includes(text.charAt(place.length))

/** What the field of a place shows: what came back, and then what was written since. */
export const shownIn = (place: TextPlace, person?: string): readonly TextRecord[] =>
  findTexts(text => text.place === place && (text.state === 'written' || text.state === 'back'), person)
export const joined = (texts: readonly TextRecord[]): string => texts.map(({ text }) => text).join('\n')

/** The text that stands in the field of a place; empty when there is none. */
export const getDraft = (place: TextPlace): string => joined(shownIn(place))

export const subscribeDrafts = subscribeTexts

/** What somebody types has reached its record by then. */
const RECORDED_MS = 1000
let latest = { place: '', at: 0 }

/** Whether somebody wrote there last, and in no other field since. */
export const isWrittenNow = (place: TextPlace): boolean =>
  place === latest.place && !writtenField(performance.now() - latest.at - RECORDED_MS)

/** Keeps what stands in the field now, over reloads and restarts. White space alone is no text, but it may replace one. */
export function setDraft(place: TextPlace, text: string, over?: string): void {
  const shown = shownIn(place)
  if (text === joined(shown) && over === shown[0]?.over) return
  const words = joined(shown.filter(known => !known.isAgents))
  // An agent that only adds to the person's words keeps them.
  const isAgents = isAgentSource() && !(words && text.includes(words))
  if (isAgents && words && text.trim()) keepText({ ...newText(place), text: words, state: 'covered' })
  const back = shown.filter(({ state }) => state === 'back')
  const came = joined(back)
  // Once somebody changes what came back, it is another text.
  const isKept = back.length > 0 && (text === came || (over === undefined && text.startsWith(`${came}\n`)))
  if (!isKept) back.forEach(takeFromField)
  const [own = newText(place), ...others] = shown.filter(({ state }) => state === 'written')
  for (const { id } of others) dropText(id)
  if (isKept ? text === came : !text.trim() && over === undefined) dropText(own.id)
  else keepText({ ...own, text: isKept ? text.slice(came.length + 1) : text, over, isAgents })
  if (isAgentSource()) return
  latest = { place, at: performance.now() }
  uncoverTexts()
}

export const newText = (place: TextPlace, id = randomId()): TextRecord => ({
  id,
  person: currentProfileId() ?? '',
  place,
  text: '',
  at: Date.now(),
  // People write to each other from everywhere.
  path: isWithin(place, MINE) || place.startsWith('dm:') ? '' : location.pathname + location.hash,
  state: 'written',
})

/** A session's row goes on showing what it couldn't send. */
export const takeFromField = (text: TextRecord): void =>
  text.message ? keepText({ ...text, state: 'failed' }) : dropText(text.id)

/** Takes an agent's texts out of the fields in which they cover a person's own. */
export function dropCovering(): void {
  for (const { place } of findTexts(({ state }) => state === 'covered'))
    for (const { id, isAgents } of shownIn(place)) if (isAgents) dropText(id)
}

/** Gives people their words back where the agent's text has left the field. */
export function uncoverTexts(): void {
  const free = findTexts(({ state, place }) => state === 'covered' && !getDraft(place))
  for (const text of free) keepText({ ...text, state: 'written' })
  if (free.length > 0) defaultToaster('What you were writing is back in its field')
}
