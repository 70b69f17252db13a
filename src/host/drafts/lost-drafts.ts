import { valueStore } from '#src/lib/value-store.ts'
import { getDraft, setDraft, textsIn } from './drafts.ts'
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

export function noteWriting(key: string): void {
  writtenIn.delete(key)
  writtenIn.add(key)
}

/** Shows what was written in places that are gone, and told to nobody. Answers whether there was anything. */
export function showLostDrafts(news: string, places: readonly string[]): boolean {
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
  lostDrafts.set(lostDrafts.get().filter(other => other.key !== key))
}
