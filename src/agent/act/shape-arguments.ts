import { valueAt } from '#kit/core/state/store.ts'
import { hasFunction, keyOfSetter } from '../components/component-interface.ts'
import { componentItems, pageItems } from '../components/component-items.ts'
import { AgentError, notFound } from '../finding/agent-error.ts'
import { isClosedChoice, itemArgument } from './item-argument.ts'
import { jsonText } from './json-text.ts'
import { isNumber, numberArgument } from './number-argument.ts'
import { calledIn, kindOf, type PlannedAction, type StepRun } from './step-run.ts'

/** Checks the arguments of an action, and gives them as the component's function takes them. */
export async function shapeArguments(run: StepRun, planned: PlannedAction): Promise<readonly unknown[]> {
  checkItem(planned)
  const [given, ...rest] = planned.args
  let first = given
  if (planned.component.entry.component === 'command' && planned.action === 'run') first = commandToRun(planned)
  if (planned.action === 'setValue') first = valueArgument(planned, first)
  first = listArgument(planned, first)
  first = await itemArgument(run, { ...planned, args: [first, ...rest] })
  first = coerce(planned, first)
  return first === undefined && planned.args.length === 0 ? [] : [first, ...rest]
}

/** Where several things can be open or on, an action must name one. */
function checkItem({ component, action, args: [first] }: PlannedAction) {
  const { instance, parts } = component
  const holdsList = Array.isArray(valueAt(instance.get(), 'value'))
  if (first === undefined && holdsList && ['open', 'close', 'toggle'].includes(action)) {
    const labels = (componentItems(instance) ?? pageItems(parts)).map(({ label }) => label).join(', ')
    throw new AgentError(`${action} on ${calledIn(component)} takes one of its items: ${labels || 'none'}.`)
  }
  if (Array.isArray(first) && ['expand', 'collapse', 'toggle'].includes(action)) {
    throw new AgentError(`${action} on ${calledIn(component)} takes one item, not a list.`)
  }
}

function commandToRun({ component, args: [given] }: PlannedAction): string {
  const first = given ?? valueAt(component.instance.get(), 'value') ?? undefined
  if (first === undefined) throw new AgentError(`Name the command to run in ${calledIn(component)}.`)
  if (typeof first === 'string') return first
  throw new AgentError(`Name one command to run in ${calledIn(component)}, by its value or label.`)
}

function valueArgument({ component }: PlannedAction, given: unknown): unknown {
  const { entry, instance, parts } = component
  const { value, min, max }: { value?: unknown; min?: unknown; max?: unknown } = instance.get()
  const holdsText =
    entry.declaration.options?.value === 'string' &&
    typeof value !== 'number' &&
    !componentItems(instance)?.some(({ raw }) => typeof raw === 'number') &&
    !parts.some(({ props }) => typeof props.value === 'number')
  const first = typeof given === 'number' && holdsText ? String(given) : given
  if (entry.component === 'input' || entry.component === 'textarea') return textArgument({ component }, first)
  const isNumeric = [value, min, max].some(isNumber)
  if (!isNumeric) return first
  const names = { called: calledIn(component), kind: kindOf(component) }
  return numberArgument({ ...names, value, min, max, canOpen: hasFunction(instance, 'setOpen') }, first)
}

function textArgument({ component }: Pick<PlannedAction, 'component'>, text: unknown): string {
  const called = calledIn(component)
  if (typeof text !== 'string') throw new AgentError(`setValue on ${called} takes text, not ${jsonText(text)}.`)
  const field = component.parts.map(({ el }) => el).find(el => 'maxLength' in el)
  const form = field instanceof HTMLInputElement ? formFor(field.type, text) : undefined
  if (form) throw new AgentError(`setValue on ${called} takes text like ${jsonText(form)}, not ${jsonText(text)}.`)
  const maxLength = field && 'maxLength' in field ? Number(field.maxLength) : -1
  if (maxLength < 0 || text.length <= maxLength) return text
  throw new AgentError(`setValue on ${called} takes at most ${maxLength} characters, not ${text.length}.`)
}

const FORMS = new Map([
  ['date', '2027-01-08'],
  ['time', '17:00'],
  ['datetime-local', '2027-01-08T17:00'],
  ['month', '2027-01'],
  ['week', '2027-W01'],
  ['number', '12.5'],
])

/** The form that the field wants, if it can't read the text: the browser would empty it, and what is saved with it. */
function formFor(type: string, text: string): string | undefined {
  const form = FORMS.get(type)
  if (!form || text === '') return undefined
  const probe = Object.assign(document.createElement('input'), { type, value: text })
  return probe.value === '' ? form : undefined
}

/** One text stands for a list with it, but no other value does. */
function listArgument(planned: PlannedAction, first: unknown): unknown {
  const { component, action } = planned
  const { instance } = component
  const key = keyOfSetter(action)
  if (key === undefined) return first
  const holdsList = Array.isArray(valueAt(instance.get(), key))
  if (!holdsList) {
    const isOneOfItems = key === 'value' && isClosedChoice(planned)
    if (!isOneOfItems || !Array.isArray(first)) return first
    throw notFound(`setValue on ${calledIn(component)} takes one item, not a list.`)
  }
  const readsText = typeof instance.declaration.options?.[key] === 'function'
  if (typeof first === 'string') return readsText ? first : [first]
  if (Array.isArray(first) || key === 'value') return first
  throw new AgentError(`${action} on ${calledIn(component)} takes a list, not ${jsonText(first)}.`)
}

/** Reads the argument of a setter as the option of that name would be read. */
function coerce({ component, action }: PlannedAction, first: unknown): unknown {
  const kind = component.instance.declaration.options?.[keyOfSetter(action) ?? '']
  const refuse = (what: string) => new AgentError(`${action} on ${calledIn(component)} takes ${what}.`)
  if (kind === 'boolean') {
    if (typeof first === 'boolean') return first
    throw refuse(`true or false, not ${jsonText(first)}`)
  }
  if (kind === 'number') {
    const number = typeof first === 'string' && first.trim() ? Number(first) : first
    if (number === null || isNumber(number)) return number
    throw refuse(`a number, not ${jsonText(first)}`)
  }
  if (typeof kind !== 'function' || typeof first !== 'string') return first
  const read = kind(first)
  if (typeof read === 'boolean') throw refuse(`true or false, not ${jsonText(first)}`)
  if (read === null || Number.isNaN(read)) throw refuse(`no ${jsonText(first)}`)
  return read
}
