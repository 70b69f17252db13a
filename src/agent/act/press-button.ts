import { isDisabledElement } from '#kit/core/input/page.ts'
import { functionOf, hasFunction } from '../components/component-interface.ts'
import { componentRecord } from '../components/component-record.ts'
import { isOpen } from '../components/component-state.ts'
import { buttonText, mainButton } from '../components/page-buttons.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError, notFound } from '../finding/agent-error.ts'
import { approve } from './approve.ts'
import { clickButton } from './click-button.ts'
import { asItIsNow, confirmChange } from './confirm-change.ts'
import { buttonOfText, pressableButtons } from './find-button.ts'
import { checkWanted, kindOf, type PlannedAction, type StepRun } from './step-run.ts'

const MAX_WAITS = 60

/** Presses a button of the component; one that is closed is opened to find it. Gives what came of the press. */
export async function pressButton(run: StepRun, planned: PlannedAction): Promise<string> {
  const { component, args } = planned
  const { instance } = component
  if (!componentRecord(component).actions.includes('press')) {
    throw new AgentError(`${kindOf(component)} has nothing to press now.`)
  }
  const text = typeof args[0] === 'string' ? args[0] : undefined
  const button = text === undefined ? mainButton(component) : buttonOfText(component, text)
  const canOpen = hasFunction(instance, 'setOpen') && !isOpen(instance)
  if (!button && text !== undefined && canOpen) return openAndPress(run, planned, text)
  if (!button) throw noButton(component, text)
  await agreeTo(run, planned, button)
  return clickButton(run, component, button, `Pressed "${buttonText(button)}"`)
}

async function openAndPress(run: StepRun, planned: PlannedAction, text: string): Promise<string> {
  const { page } = run
  const { component } = planned
  const { entry, instance } = component
  await approve(run, planned, `press "${text}"`)
  const setOpen = (open: boolean) => page.change(() => functionOf(instance, 'setOpen')?.(open))
  const find = () => buttonOfText(asItIsNow(component), text)
  let button: HTMLElement | undefined
  setOpen(true)
  try {
    await page.waitWhile(() => !find(), MAX_WAITS)
    button = find()
    if (!button) throw noButton(asItIsNow(component), text)
    await agreeTo(run, planned, button)
  } catch (error) {
    setOpen(false)
    throw error
  }
  return clickButton(run, component, button, `Pressed "${buttonText(button)}", after opening ${entry.ref}`)
}

async function agreeTo(run: StepRun, planned: PlannedAction, button: HTMLElement) {
  const { component } = planned
  const says = buttonText(button)
  const checkEnabled = () => {
    if (isDisabledElement(button)) throw new AgentError(`"${says}" in ${component.entry.ref} is disabled now.`)
  }
  checkEnabled()
  await confirmChange(run, () => ({ ...planned, component: asItIsNow(component) }), `press "${says}"`, button)
  checkEnabled()
  checkWanted(run, component)
}

function noButton(component: ShownComponent, text = '') {
  const buttons = pressableButtons(component).map(buttonText).join(', ')
  return notFound(`No button "${text}" in ${component.entry.ref}. Buttons: ${buttons || 'none'}.`)
}
