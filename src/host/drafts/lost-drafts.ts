import { valueStore } from '#src/lib/value-store.ts'
import { getDraft, isWithin, MINE, setDraft, textsIn, type TextPlace } from './drafts.ts'
import { returnTextsOf } from './sent-texts.ts'

export type LostDraft = {
  readonly key: string
  /** What became of its place. */
  readonly news: string
}

/** Texts that somebody was writing in places that are gone. */
export const lostDrafts = valueStore<readonly LostDraft[]>([])

/** Where somebody wrote since they came to the open place, such as in its threads. */
const writtenIn = new Set<string>()

/** The last one comes first. */
export const whereWritten = (): readonly string[] => [...writtenIn].reverse()
export const forgetWhereWritten = (): void => writtenIn.clear()

export function noteWriting(place: TextPlace): void {
  if (isWithin(place, MINE)) return
  writtenIn.delete(place)
  writtenIn.add(place)
}

/** What somebody deletes themselves: its end is no news to them. */
const deleted = new Set<string>()
export const isDeletedHere = (place: string): boolean => deleted.has(place)

/** Deletes a place with what the person wrote there. Answers whether that worked. */
export async function deletePlace(place: string, remove: () => Promise<boolean | undefined>): Promise<boolean> {
  deleted.add(place)
  let isGone = false
  try {
    isGone = (await remove()) === true
  } finally {
    if (isGone) for (const text of textsIn(place)) setDraft(text, '')
    else deleted.delete(place)
  }
  return isGone
}

/** Shows what was written in places that are gone, and told to nobody. Answers whether there was anything. */
export function showLostDrafts(news: string, gone: readonly string[]): boolean {
  const places = gone.filter(place => !isDeletedHere(place))
  places.forEach(returnTextsOf)
  const keys = places.flatMap(textsIn)
  const before = lostDrafts.get()
  const isNew = (key: string) => getDraft(key) !== '' && !before.some(lost => lost.key === key)
  const added = [...new Set(keys)].filter(isNew).map(key => ({ key, news }))
  if (added.length > 0) lostDrafts.set([...before, ...added])
  return added.length > 0
}

/** The person has copied the text, or needs it no more. */
export function endLostDraft({ key }: LostDraft): void {
  setDraft(key, '')
  lostDrafts.set(lostDrafts.get().filter(other => getDraft(other.key) !== ''))
}
