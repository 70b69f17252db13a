import { currentProfileId } from '#src/backend/backend.ts'
import { getDraft, putBefore, type TextPlace } from '#src/host/drafts/drafts.ts'
import type { ShownComponent } from '../components/shown-component.ts'

type Covered = {
  readonly words: string
  /** The agent's text. */
  readonly by: string
  /** Somebody else may have signed in since. */
  readonly person: string | undefined
}

/** What a person was writing where an agent wrote over it. */
const covered = new Map<TextPlace, Covered>()

/** Looks at a field before an agent writes there. The result is called when its text is there. */
export function keepWords({ parts }: ShownComponent): () => void {
  const place = parts[0]?.el.closest<HTMLElement>('[data-writes-to]')?.dataset.writesTo
  const before = place === undefined ? '' : getDraft(place)
  return () => {
    if (place === undefined || !before) return
    const by = getDraft(place)
    const known = covered.get(place)
    const words = known?.by === before ? known.words : before
    // Who only writes on takes the words along.
    if (!by.includes(words)) covered.set(place, { words, by, person: currentProfileId() })
  }
}

/** Gives people back what they were writing, once the agent's text has left the field. */
export function giveWordsBack(): void {
  for (const [place, { words, person }] of covered) {
    if (person !== currentProfileId() || getDraft(place)) continue
    covered.delete(place)
    putBefore(place, words)
  }
}
