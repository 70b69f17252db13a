import { allowsAction, hasFunction } from '../components/component-interface.ts'
import { componentRecord } from '../components/component-record.ts'
import { nameOf, type ShownComponent } from '../components/shown-component.ts'
import { isCovered } from '../components/visibility.ts'
import { AgentError } from '../finding/agent-error.ts'
import { buttonOwner } from '../finding/button-owner.ts'
import { topmostOpen } from '../finding/find-component.ts'
import { resolveComponent } from '../finding/resolve-component.ts'
import { isSameName, itemsNamed } from '../finding/words.ts'
import { leaveField, waitForPause } from './beside-person.ts'
import { checkChoice } from './check-choice.ts'
import { asItIsNow, confirmChange } from './confirm-change.ts'
import { expectValue } from './expect-value.ts'
import { pressButton } from './press-button.ts'
import { runAction } from './run-action.ts'
import { shapeArguments } from './shape-arguments.ts'
import { calledIn, checkWanted, kindOf, type PlannedAction, type StepRun } from './step-run.ts'

/** Runs one step: finds its component, asks who must agree, makes the change and sees that it took. */
export async function runStep(run: StepRun, onFound: (component: ShownComponent) => void): Promise<unknown> {
  const { page, step, isWanted } = run
  const isOwn = step.action !== 'expect' && !isWanted // a person has asked to take something back
  if (isOwn) await waitForPause(page)
  const action = step.action === 'click' ? 'press' : step.action
  const args = step.args ?? []
  const owner = action === 'press' && args.length === 0 ? buttonOwner(step.ref, page.shown()) : undefined
  const pressText = action === 'press' && typeof args[0] === 'string' ? args[0] : undefined
  const component = owner ?? (await resolveComponent(page, step.ref, { action, pressText }))
  onFound(component)
  if (action === 'expect') return expectValue(component, args[0])
  if (isCovered(component)) throw isBehind(component, page.shown())
  if (isOwn) leaveField(page, component, action)

  const planned = choiceOf({ component, action, args: owner ? [step.ref] : args }, step.ref)
  if (planned.action === 'press') return pressButton(run, planned)
  checkAccepts(planned)
  const plan = async () => {
    const current = { ...planned, component: asItIsNow(component) }
    const shaped = { ...current, args: await shapeArguments(run, current) }
    await checkChoice(run, shaped)
    return shaped
  }
  const agreed = await confirmChange(run, plan, 'make this change')
  checkWanted(run, component)
  return runAction(run, agreed)
}

function isBehind(component: ShownComponent, shown: readonly ShownComponent[]) {
  const open = topmostOpen(shown)
  const above = open ? `${calledIn(open)}, which is open` : 'what is open'
  return new AgentError(`${calledIn(component)} is behind ${above}. Finish that or close it first.`)
}

/** Pressing a tab by its name chooses it, and so does an agent that takes a menu for a list of values. */
function choiceOf(planned: PlannedAction, ref: string): PlannedAction {
  const { component, action, args } = planned
  const { entry, instance } = component
  const isAllowed = action !== 'press' && allowsAction(instance, action)
  if (entry.declaration.agent?.reveals && !isAllowed) {
    const named = args.length > 0 ? args[0] : isSameName(ref, nameOf(entry)) ? undefined : ref
    const items = typeof named === 'string' ? itemsNamed(componentRecord(component).items, named) : []
    if (items.length === 1 && items[0]) return { component, action: 'setValue', args: [items[0].value] }
  }
  const isPress = action === 'setValue' && typeof args[0] === 'string' && !isAllowed
  return isPress && componentRecord(component).actions.includes('press') ? { ...planned, action: 'press' } : planned
}

function checkAccepts({ component, action }: PlannedAction) {
  const { instance } = component
  const record = componentRecord(component)
  if (!record.disabled && allowsAction(instance, action)) return
  const takes = `${kindOf(component)} takes no ${action} now. It takes: ${record.actions.join(', ') || 'nothing'}.`
  if (!record.actions.includes('press')) throw new AgentError(takes)
  const { buttons = [] } = record
  const texts = ` press takes a button's text: ${buttons.join(', ')}.`
  const inside = hasFunction(instance, 'setOpen')
    ? ' press takes the text of a button inside it, and opens it first to find the button.'
    : ''
  throw new AgentError(takes + (buttons.length > 0 ? texts : inside))
}
