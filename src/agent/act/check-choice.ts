import {
  type AgentItem,
  componentItems,
  disabledItems,
  emptyQueryItems,
  pageItems,
  textOfValue,
} from '../components/component-items.ts'
import { AgentError } from '../finding/agent-error.ts'
import { noItem } from './item-argument.ts'
import { jsonText } from './json-text.ts'
import { isRendered, readItems } from './popup-items.ts'
import { calledIn, type PlannedAction, type StepRun } from './step-run.ts'

const CHOOSES = new Set(['setValue', 'setChecked', 'select', 'open', 'toggle'])

/** Refuses what a person couldn't choose now either: items that are disabled, or that the list doesn't show. */
export async function checkChoice(run: StepRun, planned: PlannedAction) {
  const { component, action, args } = planned
  const runsCommand = component.entry.component === 'command' && action === 'run'
  if (args[0] === undefined || !(CHOOSES.has(action) || runsCommand)) return
  checkPicks(planned)
  const { added } = changeOf(planned)
  if (added.some(value => !isRendered(run, component, value))) await readItems(run, planned, added)
  const hidden = emptyQueryItems(component.instance).find(
    ({ value }) => added.includes(value) && !isRendered(run, component, value),
  )
  if (hidden) throw notShown(planned, hidden, 'Set the query that shows it, then choose it.')
  checkLastToggle(planned)
  checkDisabled(run, planned)
  const [name] = args
  if (!runsCommand || typeof name !== 'string' || isRendered(run, component, name)) return
  const items = componentItems(component.instance)
  const command = items?.find(({ value }) => value === name)
  if (command) throw notShown(planned, command, 'Set the query or page that shows it, then run it.')
  throw noItem(planned, items ?? pageItems(component.parts), name)
}

const notShown = ({ component }: PlannedAction, { label, value }: AgentItem, advice: string) =>
  new AgentError(`"${label || value}" isn't shown in ${calledIn(component)} now. ${advice}`)

/** Where several are picked from a command, its value is only the one that the arrow keys have reached. */
function checkPicks({ component, action, args }: PlannedAction) {
  const { entry, parts } = component
  const picksSeveral = entry.component === 'command' && parts.some(({ el }) => el.ariaMultiSelectable === 'true')
  if (action !== 'setValue' || !picksSeveral) return
  const [first] = args.flat()
  throw new AgentError(
    `setValue only highlights in ${calledIn(component)}. Pick each with run, like "action": "run", "args": ${jsonText([first])}.`,
  )
}

type GroupState = { readonly value?: unknown; readonly multiple?: boolean; readonly deselectable?: boolean }

function checkLastToggle({ component, action, args: [first] }: PlannedAction) {
  const { entry, instance } = component
  const { value, multiple, deselectable }: GroupState = instance.get()
  if (entry.component !== 'toggle' || action !== 'setValue' || !Array.isArray(first) || first.length > 0) return
  const isPressed = entry.isSecret || (Array.isArray(value) && value.length > 0)
  if (!multiple && !deselectable && isPressed) {
    throw new AgentError(`${calledIn(component)} keeps one toggle pressed. Choose another instead.`)
  }
}

/** Also looked at again once the change was agreed to. */
export function checkDisabled(run: StepRun, planned: PlannedAction) {
  const { component, action } = planned
  const { entry, instance, parts } = component
  const { added, removed } = changeOf(planned)
  const inPopup = run.popups.get(instance)
  const disabled = new Set([...(inPopup?.disabled ?? []), ...disabledItems(instance, parts)])
  if (disabled.size === 0) return
  const { value }: GroupState = instance.get()
  const replaces = action === 'setValue' && Array.isArray(value) && /^(?:toggle|checkbox)/.test(entry.component)
  if (replaces && entry.isSecret) {
    throw new AgentError(
      `${calledIn(component)} has a disabled item, so its value can't be replaced. Change its items one at a time.`,
    )
  }
  const refused = [...added, ...(replaces ? removed : [])].find(changed => disabled.has(changed))
  if (refused === undefined) return
  const items = [...(componentItems(instance) ?? []), ...pageItems(parts), ...(inPopup?.items ?? [])]
  const label = items.find(item => item.value === refused)?.label
  throw new AgentError(`"${label || refused}" in ${calledIn(component)} is disabled now.`)
}

/** The values that come and go, as texts. A group that holds one value lets go of it for the next. */
function changeOf({ component: { instance }, args: [first] }: PlannedAction) {
  const { value, multiple }: GroupState = instance.get()
  const texts = (given: unknown) =>
    [given]
      .flat()
      .filter(each => each !== null && each !== undefined)
      .map(each => textOfValue(instance, each))
  const [next, current] = [texts(first), texts(value)]
  const isSwap = multiple === false && next.length > 0
  return {
    added: next.filter(text => !current.includes(text)),
    removed: isSwap ? [] : current.filter(text => !next.includes(text)),
  }
}
