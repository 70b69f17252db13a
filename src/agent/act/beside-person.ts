import { fieldInUse, keepField, WOULD_DISTURB } from '#src/lib/kept-field.ts'
import { writtenField } from '#src/lib/steps.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import type { AgentPage } from '../finding/agent-page.ts'
import { calledIn } from './step-run.ts'

/** Between two words. */
const PAUSE_MS = 1_000
const MAX_WAIT_MS = 10_000
const CHECK_MS = 100
/** A press in there may send what is half written. */
const AROUND = 'form, [data-writes-to]'

/** Lets the person finish what they are writing at this moment. The step that follows leaves them the focus. */
export async function waitForPause(page: AgentPage): Promise<void> {
  const end = performance.now() + MAX_WAIT_MS
  while (writtenField(PAUSE_MS) && !page.isCancelled) {
    if (performance.now() > end) throw isWriting()
    await new Promise(resolve => setTimeout(resolve, CHECK_MS))
  }
  keepField()
}

/** Refuses a step that would change what the person is writing, or send it. */
export function leaveField(component: ShownComponent, action: string): void {
  const field = fieldInUse()
  if (!field) return
  const { entry, parts } = component
  if (parts.some(({ el }) => el === field)) throw isWriting(` in ${calledIn(component)}`)
  const isRewritten = entry.component === 'document' && action === 'setValue' && parts[0]?.el.contains(field)
  const isPressed = action === 'press' && parts.some(({ el }) => field.closest(AROUND)?.contains(el))
  if (isRewritten || isPressed) throw new AgentError(WOULD_DISTURB)
}

const isWriting = (where = '') =>
  new AgentError(`The person is writing${where} right now. Try again once they have finished.`)
