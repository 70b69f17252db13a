import { writtenField } from '#src/lib/steps.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import { calledIn } from './step-run.ts'

/** Who thinks for so long about the next word may look up and see another text there. */
const PAUSE_MS = 10_000

/** Whoever is writing would go on in the agent's text, and send that. */
export function keepWords(component: ShownComponent): void {
  const written = writtenField(PAUSE_MS)
  if (!written?.closest('[data-writes-to]') || !component.parts[0]?.el.contains(written)) return
  throw new AgentError(`The person is writing in ${calledIn(component)} right now. Try again once they have finished.`)
}
