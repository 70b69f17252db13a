import { flushEntries, keptEntries, restoreEntries, subscribeEntries } from './kept-entries.ts'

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

/** Before the place was a part of the key, only the name was. */
const nameOf = (place: TextPlace) => place.slice(place.indexOf('/') + 1)

const texts = keptEntries('text', nameOf)

/** An unsent text; empty when there is none. */
export const getDraft = (place: TextPlace): string => texts.get(place)

/** Keeps an unsent text over reloads and restarts, for the person who is signed in. */
export const setDraft = (place: TextPlace, text: string, person?: string): void =>
  texts.set(place, text.trim() ? text : '', person)

/** Hears of every change, also of those that other windows have saved. */
export const subscribeDrafts = subscribeEntries
export const flushDrafts = flushEntries
export const restoreDrafts = restoreEntries

/** The draft as it would be there after a start, if this page ended now. */
export const getSavedDraft = texts.saved

/** Where something stands that was written in a place. What was begun last comes first. */
export const textsIn = (place: string): readonly TextPlace[] => texts.keys().filter(key => isWithin(key, place))

/** Also a card's comment is within the card. */
export const isWithin = (text: TextPlace, place: string): boolean =>
  text.startsWith(place) && ['', '/', ':'].includes(text.charAt(place.length))

/** Puts a text before what was written since it left its field. */
export function putBefore(place: TextPlace, text: string, person?: string): void {
  setDraft(place, [text, texts.get(place, person)].filter(Boolean).join('\n'), person)
}

/** Takes a text out that was put before others. One that was changed since is another one. */
export function takeOut(place: TextPlace, text: string): void {
  setDraft(place, `\n${getDraft(place)}\n`.replace(`\n${text}\n`, '\n').slice(1, -1))
}
