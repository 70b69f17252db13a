import { sameChangeValue } from '#kit/core/state/change-log.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { keyOfSetter } from '../components/component-interface.ts'
import { shownValue } from '../components/component-state.ts'
import { agentRegistry } from '../components/registry.ts'
import { AgentError } from '../finding/agent-error.ts'
import { isMatch } from './is-match.ts'
import { jsonText } from './json-text.ts'
import { isNumber } from './number-argument.ts'
import { calledIn, type PlannedAction, type StepRun } from './step-run.ts'

/** What a state key must hold after a change. */
export type Expected = { readonly key: string; readonly value: unknown }

const MAX_WAITS = 30
const PRECISION = 1e-9
const OPENS: { readonly [action: string]: boolean | undefined } = { open: true, show: true, close: false, hide: false }

export function expectationOf({ action, args }: PlannedAction, before: object): Expected | undefined {
  const key = keyOfSetter(action)
  if (key) return { key, value: args[0] }
  if (action === 'clear') return { key: 'value', value: null }
  const open = OPENS[action]
  const isSwitch = open !== undefined && args.length === 0 && typeof valueAt(before, 'open') === 'boolean'
  return isSwitch ? { key: 'open', value: open } : undefined
}

/** Fails unless the component holds what it was given; a page that decides itself gets time to answer. */
export async function checkTaken({ page }: StepRun, planned: PlannedAction, before: object, expected: Expected) {
  const { component, action } = planned
  const { entry, instance } = component
  const { key, value } = expected
  const current = () => valueAt(instance.get(), key)
  const isStill = () =>
    sameChangeValue(current(), valueAt(before, key)) && !isMatch(current(), value) && isPlain(value) && isReadable()
  const isReadable = () => isPlain(current()) || isMatch(value, null)
  if (agentRegistry.get(entry.ref) !== entry || entry.isSecret) return
  if (isStill()) {
    await page.waitWhile(isStill, MAX_WAITS)
    if (!isStill()) await page.settle()
  }
  const step = stepOf(instance.get())
  const called = `${action} on ${calledIn(component)}`
  if (isStill()) {
    const shown = isPlain(current()) ? `: it is still ${jsonText(shownValue(entry, key, current()))}` : ''
    const isOff = step !== undefined && numbersIn(value).some(number => isOffStep(number, step, instance.get()))
    throw new AgentError(`${called} didn't take${shown}${isOff ? `, and it moves in steps of ${step}` : ''}.`)
  }
  if (!isSnapped(value, current())) return
  const steps = step === undefined ? '' : `: it moves in steps of ${step}`
  const now = jsonText(current())
  throw new AgentError(`${called} took ${now}, not ${jsonText(value)}${steps}. It is ${now} now.`)
}

const isPlain = (value: unknown): boolean =>
  Array.isArray(value)
    ? value.every(item => !Array.isArray(item) && isPlain(item))
    : typeof value !== 'object' || value === null

function stepOf(state: object): number | undefined {
  const step = valueAt(state, 'step')
  return isNumber(step) ? step : undefined
}

function isOffStep(number: number, step: number, state: object): boolean {
  const min = valueAt(state, 'min')
  const steps = (number - (isNumber(min) ? min : 0)) / step
  return Math.abs(steps - Math.round(steps)) > PRECISION
}

const numbersIn = (value: unknown): readonly number[] => [value].flat().filter(isNumber)

/** Whether the component made other numbers of those that it was given. */
function isSnapped(expected: unknown, current: unknown): boolean {
  const [asked, got] = [expected, current].map(value => numbersIn(value).toSorted((a, b) => a - b))
  if (!asked || !got || asked.length === 0 || asked.length !== got.length) return false
  if (asked.length !== [expected].flat().length || got.length !== [current].flat().length) return false
  return asked.some((number, index) => Math.abs(number - (got[index] ?? 0)) > PRECISION * Math.max(1, Math.abs(number)))
}
