import { valueStore } from '#src/lib/value-store.ts'
import { getDraft, setDraft } from './drafts.ts'

export type LostDraft = {
  readonly key: string
  /** What became of its place. */
  readonly news: string
}

/** Texts that somebody was writing in places that are gone. */
export const lostDrafts = valueStore<readonly LostDraft[]>([])

/** The conversations in which somebody wrote since they came to the open place, such as its threads. */
const writtenIn = new Set<string>()

/** The last one comes first. */
export const whereWritten = (): readonly string[] => [...writtenIn].reverse()
export const forgetWhereWritten = (): void => writtenIn.clear()

export function noteWriting(key: string): void {
  writtenIn.delete(key)
  writtenIn.add(key)
}

/** Shows what was being written in a place that is gone. Answers whether there was anything. */
export function showLostDrafts(news: string, keys: readonly string[]): boolean {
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
