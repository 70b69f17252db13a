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

/** Shows what was being written in a place that is gone. Answers whether there was anything. */
export function showLostDrafts(news: string, keys: readonly string[]): boolean {
  const [first, ...others] = keys.filter(key => getDraft(key))
  if (first === undefined) return false
  const lost = [{ key: first, news, stopWriting: writeOn(first) }, ...others.map(key => ({ key, news }))]
  lostDrafts.set([...lostDrafts.get(), ...lost])
  return true
}

/** The person has copied the text, or needs it no more. */
export function endLostDraft({ key, stopWriting }: LostDraft): void {
  stopWriting?.()
  setDraft(key, '')
  lostDrafts.set(lostDrafts.get().filter(other => other.key !== key))
}
