import type { Stop } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { getDraft, setDraft } from './drafts.ts'
import { writeOn } from './write-ahead.ts'

export type LostDraft = {
  readonly key: string
  /** What became of its place. */
  readonly news: string
  /** Ends what takes the keys of somebody who is typing still. */
  readonly stopWriting?: Stop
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
  const [first, ...others] = [...new Set(keys)].filter(isNew)
  if (first === undefined) return false
  // While another one shows, the keys are that one's.
  const stopWriting = before.length === 0 ? writeOn(first) : undefined
  lostDrafts.set([...before, { key: first, news, stopWriting }, ...others.map(key => ({ key, news }))])
  return true
}

/** The person has copied the text, or needs it no more. */
export function endLostDraft({ key, stopWriting }: LostDraft): void {
  stopWriting?.()
  setDraft(key, '')
  lostDrafts.set(lostDrafts.get().filter(other => other.key !== key))
}
