import { valueAt } from '#kit/core/state/store.ts'
import { hasFunction, keyOfSetter } from '../components/component-interface.ts'
import { type AgentItem, componentItems, pageItems, textOfValue } from '../components/component-items.ts'
import { AgentError, notFound } from '../finding/agent-error.ts'
import { itemsNamed } from '../finding/words.ts'
import { jsonText } from './json-text.ts'
import { readItems } from './popup-items.ts'
import { calledIn, type PlannedAction, type StepRun } from './step-run.ts'

const MAX_LABELS = 20
/** Actions that write their text as it stands. */
const WRITES_TEXT = new Set(['insert', 'removeToken'])

/** Whether the value must be one of the component's items. */
export const isClosedChoice = ({ component: { instance } }: PlannedAction): boolean =>
  instance.declaration.agent?.closed === true && valueAt(instance.options, 'allowCustomValue') !== true

/** The argument with the values of the items that it names by their value or label. */
export async function itemArgument(run: StepRun, planned: PlannedAction): Promise<unknown> {
  const { component, action, args } = planned
  const [given] = args
  const isClosed = isClosedChoice(planned)
  const key = keyOfSetter(action)
  const setsItems = key === 'value' || (key && isClosed && Array.isArray(valueAt(component.instance.get(), key)))
  if (given === undefined || given === null || (key ? !setsItems : WRITES_TEXT.has(action))) return given
  if (typeof given !== 'string' && (!setsItems || !(isClosed || Array.isArray(given)))) return given

  const texts = [given].flat().filter(value => typeof value === 'string')
  const hasBlank = component.parts.some(({ props }) => props.value === '')
  if (given === '' && (!isClosed || hasBlank)) return given
  const items = await itemsFor(run, planned, texts)
  const read = (value: unknown) => (typeof value === 'string' ? findItem(run, planned, items, value) : undefined)
  if (Array.isArray(given)) {
    const values: readonly unknown[] = given.map(value => read(value)?.value ?? value)
    if (isClosed) for (const value of values) checkKnown(planned, items, value)
    return values
  }
  const found = read(given)
  if (found) return found.value
  if (typeof given !== 'string') checkKnown(planned, items, given)
  else if (isClosed && canChoose(planned, items) && !isCurrent(planned, given)) throw noItem(planned, items, given)
  return given
}

const itemsFor = async (run: StepRun, planned: PlannedAction, wanted: readonly string[]) => {
  const { instance, parts } = planned.component
  if (planned.action === 'setValue') return readItems(run, planned, wanted)
  return componentItems(instance) ?? pageItems(parts)
}

/** The value that the item stands for, which may be more than a text. */
function findItem({ popups }: StepRun, planned: PlannedAction, items: readonly AgentItem[], text: string) {
  const { instance, parts } = planned.component
  const underlying = (value: string) => {
    const raw = componentItems(instance)?.find(item => item.value === value)?.raw
    const part = [...parts, ...(popups.get(instance)?.parts ?? [])].find(({ key }) => key === value)
    return { value: raw ?? (typeof part?.props.value === 'object' ? (part.props.value ?? value) : value) }
  }
  if (items.some(({ value }) => value === text)) return underlying(text)
  const [item, ...others] = itemsNamed(items, text)
  if (item && others.length > 0) {
    const values = [item, ...others].map(({ value }) => value).join(', ')
    throw new AgentError(
      `"${text}" names ${others.length + 1} items in ${calledIn(planned.component)}: ${values}. Use a value.`,
    )
  }
  return item && underlying(item.value)
}

const canChoose = ({ component: { instance } }: PlannedAction, items: readonly AgentItem[]) =>
  items.length > 0 || componentItems(instance) !== undefined || hasFunction(instance, 'setOpen')

function isCurrent({ component: { entry, instance } }: PlannedAction, value: unknown): boolean {
  const current = [valueAt(instance.get(), 'value')].flat()
  const text = textOfValue(instance, value)
  // Whether a private value is the current one must not show.
  return !entry.isSecret && current.some(other => textOfValue(instance, other) === text)
}

function checkKnown(planned: PlannedAction, items: readonly AgentItem[], value: unknown) {
  const { component } = planned
  const text = textOfValue(component.instance, value)
  if (!canChoose(planned, items) || items.some(item => item.value === text) || isCurrent(planned, value)) return
  throw notFound(`No item ${jsonText(value)} in ${calledIn(component)}.`)
}

export function noItem({ component }: Pick<PlannedAction, 'component'>, items: readonly AgentItem[], text: string) {
  const labels = items.slice(0, MAX_LABELS).map(({ label }) => label)
  const rest = items.length > MAX_LABELS ? ', …' : ''
  return notFound(`No item "${text}" in ${calledIn(component)}. Its items: ${labels.join(', ') || 'none'}${rest}.`)
}
