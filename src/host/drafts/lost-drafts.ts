import { fieldInUse, keepField } from '#src/lib/kept-field.ts'
import { isWithin, isWrittenNow, joined, newText } from './drafts.ts'
import { takeAway } from './sent-texts.ts'
import { findTexts, keepText, type TextRecord } from './text-records.ts'

/** Also what was written at an address within the place, such as in a channel's threads. */
const isIn = (text: TextRecord, place: string) => isWithin(text.place, place) || text.path.split(/[/?]/).includes(place)

/** What somebody deletes or leaves themselves: its end is no news to them. */
const deleted = new Set<string>()
export const isDeletedHere = (place: string): boolean => deleted.has(place)

/** Deletes or leaves a place, with what the person wrote there. Answers whether that worked. */
export async function deletePlace(place: string, remove: () => Promise<boolean | undefined>): Promise<boolean> {
  deleted.add(place)
  let isGone = false
  try {
    isGone = (await remove()) === true
  } finally {
    if (!isGone) deleted.delete(place)
  }
  if (isGone) for (const { id } of findTexts(text => isIn(text, place))) takeAway(id)
  return isGone
}

/** Its place is gone, and the person hasn't decided yet what becomes of it. */
export const isLost = ({ state }: TextRecord): boolean => state === 'lost'

/** Offers what was written in places that are gone. Answers whether there was anything. */
export function showLostDrafts(news: string, gone: readonly string[]): boolean {
  const places = gone.filter(place => !isDeletedHere(place))
  const isWanted = ({ text, state }: TextRecord) => text !== '' && state !== 'arrived' && state !== 'lost'
  const lost = findTexts(text => isWanted(text) && places.some(place => isIn(text, place)))
  // The question about it comes in between for whoever writes something else.
  if (lost.length > 0 && fieldInUse() && !lost.some(text => isWrittenNow(text.place))) keepField()
  // The latest text comes first: the user is probably still writing it.
  for (const place of new Set(lost.map(text => text.place).toReversed())) {
    const there = lost.filter(text => text.place === place)
    for (const { id } of there) takeAway(id)
    keepText({ ...newText(place), text: joined(there), state: 'lost', news })
  }
  return lost.length > 0
}
