import { isComponentDisabled } from '../components/disabled.ts'
import { agentRegistry } from '../components/registry.ts'
import { connectedParts, type ShownComponent } from '../components/shown-component.ts'
import { surroundingsOf } from '../components/surroundings.ts'
import { AgentError } from '../finding/agent-error.ts'
import { approve, touchedElements, type Verb } from './approve.ts'
import { leaveField, waitForPause } from './beside-person.ts'
import { checkDisabled } from './check-choice.ts'
import { kindOf, type PlannedAction, type StepRun } from './step-run.ts'

const MAX_APPROVALS = 3

/**
 * Gets an agreement to the change as it is by then: what is planned is looked at anew after each answer, since the page
 * goes on while somebody decides.
 */
export async function confirmChange(
  run: StepRun,
  plan: () => PlannedAction | Promise<PlannedAction>,
  verb: Verb,
  button?: HTMLElement,
): Promise<PlannedAction> {
  let planned = await plan()
  const { ref } = planned.component.entry
  for (let approvals = 1; await approve(run, planned, verb, button); approvals++) {
    if (approvals === MAX_APPROVALS) throw new AgentError(`${ref} kept changing while it was being approved.`)
    planned = await plan()
  }
  const { component } = planned
  if (!run.isWanted) {
    await waitForPause(run.page) // they may have begun to write since
    leaveField(run.page, component, planned.action)
  }
  const isGone = agentRegistry.get(ref) !== component.entry
  if (isGone || touchedElements(run, planned, button).some(element => surroundingsOf(element).isOffLimits)) {
    throw new AgentError(`${ref} isn't available to agents now.`)
  }
  if (button) return planned
  if (isComponentDisabled(component)) throw new AgentError(`${kindOf(component)} is disabled now.`)
  checkDisabled(run, planned)
  return planned
}

/** The component with the parts that it has now. */
export const asItIsNow = (component: ShownComponent): ShownComponent => ({
  ...component,
  parts: connectedParts(component.instance),
})
