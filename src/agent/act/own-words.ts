import { currentProfileId } from '#src/backend/backend.ts'
import { getDraft, putBefore, type TextPlace } from '#src/host/drafts/drafts.ts'
import { writtenField } from '#src/lib/steps.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import { calledIn } from './step-run.ts'

type Covered = {
  readonly words: string
  /** The agent's text. */
  readonly by: string
  /** Somebody else may have signed in since. */
  readonly person: string | undefined
}

/** Who thinks for so long about the next word may look up and see another text there. */
const PAUSE_MS = 10_000

/** What a person was writing where an agent wrote over it. */
const covered = new Map<TextPlace, Covered>()

/**
 * Looks at a field before an agent writes there. The result is called when its text is there. Whoever is writing would go
 * on in the agent's text, and send that.
 */
export function keepWords(component: ShownComponent): () => void {
  const field = component.parts[0]?.el
  const place = field?.closest<HTMLElement>('[data-writes-to]')?.dataset.writesTo
  const written = writtenField(PAUSE_MS)
  if (place !== undefined && written && field?.contains(written)) {
    throw new AgentError(
      `The person is writing in ${calledIn(component)} right now. Try again once they have finished.`,
    )
  }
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
