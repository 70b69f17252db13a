import { keyOfSetter } from '../components/component-interface.ts'
import { shortJson } from './json-text.ts'

/** One thing to do: what it is done to, what is done, and with what. */
export type ActStep = { readonly ref: string; readonly action: string; readonly args?: readonly unknown[] }
export type ActInput = { readonly steps: readonly ActStep[] }
export type ActProblem = { readonly step: number; readonly message: string }

const STEP = '{ "ref": "…", "action": "…", "args": […] }'
const STEP_FIELDS = new Set(['ref', 'action', 'args'])

/** What is wrong with the input, if anything; then no step may run. */
export function validateActInput(input: unknown): ActProblem | undefined {
  const problem = problemOf(input)
  return problem && { step: problem.step, message: `${problem.message} No step ran.` }
}

export const isActInput = (input: unknown): input is ActInput => validateActInput(input) === undefined

function problemOf(input: unknown): ActProblem | undefined {
  const steps = isObject(input) ? input.steps : undefined
  if (!isObject(input) || !Array.isArray(steps) || steps.length === 0) {
    return { step: 0, message: `act takes { "steps": [${STEP}] }, not ${kindOf(input)}.` }
  }
  const field = Object.keys(input).find(name => name !== 'steps')
  if (field !== undefined) return { step: 0, message: `act takes "steps" and nothing else, not "${field}".` }
  for (const [step, given] of steps.entries()) {
    const message = stepProblem(given, `steps[${step}]`)
    if (message) return { step, message }
  }
  return undefined
}

function kindOf(input: unknown): string {
  if (Array.isArray(input)) return 'a list on its own'
  return isObject(input) && ('ref' in input || 'action' in input) ? 'a step on its own' : shortJson(input)
}

function stepProblem(step: unknown, name: string): string | undefined {
  if (!isObject(step)) return `${name} is ${shortJson(step)}, not ${STEP}.`
  const { ref, action, args } = step
  const field = Object.keys(step).find(key => !STEP_FIELDS.has(key))
  if (field !== undefined) {
    const value = step[field]
    const example = shortJson(Array.isArray(value) ? value : [value])
    const hint = args === undefined ? ` A value goes in "args", like "args": ${example}.` : ''
    return `${name} has "${field}", which a step doesn't take: a step is ${STEP}.${hint}`
  }
  if (typeof ref !== 'string' || !ref.trim()) {
    return `${name} needs a ref: a component's ref from snapshot, or its label.`
  }
  if (typeof action !== 'string' || !action) return `${name}, on "${ref}", needs an action, like "press".`
  if (args !== undefined && !Array.isArray(args)) {
    return `${name} takes "args" as a list, like "args": ${shortJson([args])}, not ${shortJson(args)}.`
  }
  const needsValue = action === 'expect' || keyOfSetter(action) !== undefined
  if (!needsValue || (Array.isArray(args) && args[0] !== undefined)) return undefined
  const what = action === 'expect' ? 'what to check' : 'its value'
  return `${action} on "${ref}" needs ${what}, as "args": [value].`
}

const isObject = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
