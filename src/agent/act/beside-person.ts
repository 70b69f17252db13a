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
/** What closes a dialog. A press on its own button does, too. */
const CLOSING = /^(?:close|hide|setOpen|toggle|press)$/

/** Lets the person finish what they are writing at this moment. The step that follows leaves them the focus. */
export async function waitForPause(page: AgentPage): Promise<void> {
  const end = performance.now() + MAX_WAIT_MS
  while (writtenField(PAUSE_MS) && !page.isCancelled) {
    if (performance.now() > end) throw isWriting()
    await new Promise(resolve => setTimeout(resolve, CHECK_MS))
  }
  keepField()
}

/** Refuses a step that would change what the person is writing, send it or close it. */
export function leaveField(page: AgentPage, component: ShownComponent, action: string): void {
  const field = fieldInUse()
  if (!field) return
  const { entry, parts } = component
  if (parts.some(({ el }) => el === field)) throw isWriting(` in ${calledIn(component)}`)
  const isRewritten = entry.component === 'document' && action === 'setValue' && parts[0]?.el.contains(field)
  const isPressed = action === 'press' && parts.some(({ el }) => field.closest(AROUND)?.contains(el))
  const isClosed =
    CLOSING.test(action) && page.shown().some(shown => showsField(shown, field) && sharesPart(shown, component))
  if (isRewritten || isPressed || isClosed) throw new AgentError(WOULD_DISTURB)
}

const showsField = ({ parts }: ShownComponent, field: Element) =>
  parts.some(({ slot, el }) => slot === 'content' && el.contains(field))
const sharesPart = (one: ShownComponent, other: ShownComponent) =>
  one.parts.some(({ el }) => other.parts.some(part => part.el === el))

const isWriting = (where = '') =>
  new AgentError(`The person is writing${where} right now. Try again once they have finished.`)
