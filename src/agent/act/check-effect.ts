import { sameChangeValue } from '#kit/core/state/change-log.ts'
import { sameValue, valueAt } from '#kit/core/state/store.ts'
import { functionOf, hasFunction } from '../components/component-interface.ts'
import { controlledKeys, shownValue } from '../components/component-state.ts'
import { AgentError } from '../finding/agent-error.ts'
import type { Expected } from './check-taken.ts'
import { jsonText } from './json-text.ts'
import { calledIn, type PlannedAction, type StepRun } from './step-run.ts'

const MAX_WAITS = 30
/** Functions that answer false when there was nothing to do. */
const TELLING = /^(?:increment|decrement|next|previous|toggle|insert|remove)(?![^A-Z])/

type Outcome = {
  readonly before: object
  readonly answer: unknown
  /** Keys whose change the page refused. */
  readonly refused: readonly string[]
  readonly expected: Expected | undefined
}

/** Fails when the component says that nothing happened, and nothing has. */
export async function checkEffect({ page }: StepRun, planned: PlannedAction, outcome: Outcome) {
  const { component, action } = planned
  const { entry, instance } = component
  const { before, answer, refused, expected } = outcome
  const isReached = (key: string) =>
    expected?.key === key && sameChangeValue(valueAt(instance.get(), key), expected.value)
  const refusedKey = refused.find(key => !isReached(key))
  const saysNothing = answer === false && (TELLING.test(action) || isPanelElsewhere(planned))
  if (entry.isSecret || (refusedKey === undefined && !saysNothing)) return
  const isUnchanged = () => {
    const state = instance.get()
    return Object.keys(state).every(key => sameValue(valueAt(state, key), valueAt(before, key)))
  }
  await page.waitWhile(isUnchanged, MAX_WAITS)
  if (!isUnchanged()) return
  const key = refusedKey ?? controlledKeys(entry.declaration, before).find(other => other !== 'open')
  const shown = key && `: it is still ${jsonText(shownValue(entry, key, valueAt(instance.get(), key)))}`
  throw new AgentError(`${action} on ${calledIn(component)} changed nothing${shown ?? ''}.`)
}

/** Whether a panel that was to be collapsed or expanded isn't so, or isn't there. */
function isPanelElsewhere({ component: { instance }, action, args: [panel] }: PlannedAction): boolean {
  const wanted = { collapse: true, expand: false }[action]
  if (wanted === undefined || !hasFunction(instance, 'isCollapsed')) return false
  const ids = valueAt(instance.get(), 'ids')
  const isThere = Array.isArray(ids) && (ids.includes(panel) || (typeof panel === 'number' && panel in ids))
  return !isThere || functionOf(instance, 'isCollapsed')?.(panel) !== wanted
}
