import { valueAt } from '#kit/core/state/store.ts'
import { ownElements } from '../components/component-record.ts'
import { textOfValue } from '../components/component-items.ts'
import { confirmText } from '../components/confirm-text.ts'
import { AgentError } from '../finding/agent-error.ts'
import { jsonText } from './json-text.ts'
import type { PlannedAction, StepRun } from './step-run.ts'

/** How a person would do it. */
export type Verb = 'make this change' | `press "${string}"`

/** Asks whoever decides, unless they agreed to just that in this step already; whether they had to be asked. */
export async function approve(run: StepRun, planned: PlannedAction, verb: Verb, button?: Element): Promise<boolean> {
  const { page, approved, consequences } = run
  const { component, action, args } = planned
  const { ref, component: kind, label } = component.entry
  const confirm = confirmText(touchedElements(run, planned, button))
  const key = jsonText([args, confirm])
  if (approved.has(key)) return false
  if (confirm && page.deciders.length === 0) {
    throw new AgentError(`Needs a person: "${confirm}". Ask them to ${verb} themselves.`)
  }
  const request = { ref, component: kind, label, action, args, ...(confirm && { confirm }) }
  const refusal = await page.findRefusal(request)
  if (refusal) {
    const byPerson = confirm !== '' && refusal === page.allow
    throw new AgentError(byPerson ? `The person said no to "${confirm}".` : `The app refused ${action} on ${ref}.`)
  }
  approved.add(key)
  if (confirm) consequences.agree()
  return true
}

/** What the action concerns: the component itself, the items that it takes or takes away, and a button that it presses. */
export function touchedElements(run: StepRun, planned: PlannedAction, button?: Element): readonly Element[] {
  const { instance, parts } = planned.component
  const all = [...parts, ...(run.popups.get(instance)?.parts ?? [])]
  const { action, args } = planned
  if (action.endsWith('All')) return all.map(({ el }) => el)
  const replaces = action === 'setValue' || action.startsWith('clear')
  const values = [args[0], replaces ? valueAt(instance.get(), 'value') : undefined].flat()
  const keys = new Set(
    values.filter(value => value !== null && value !== undefined).map(value => textOfValue(instance, value)),
  )
  const items = all.filter(({ key }) => key !== '' && keys.has(key)).map(({ el }) => el)
  return [...ownElements(parts), ...items, ...(button ? [button] : [])]
}
