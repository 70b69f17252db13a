import { agentLayer, type AgentChange } from './agent-changes.ts'
import { isPlainObject } from './equality.ts'
import { keyOfValue } from './key-of-value.ts'
import { sameValue, valueAt } from './store.ts'

type Described = Pick<AgentChange, 'source' | 'component' | 'label' | 'value'>
type LoggedChange = Pick<AgentChange, 'ref' | 'key' | 'value' | 'previous'> & {
  /** The change was taken back since. */
  readonly reverted?: boolean
}

/** The change in a sentence: "Agent set Volume to 0.33". */
export const describeChange = ({ source, label, component, value }: Described): string =>
  `${source === 'agent' ? 'Agent' : 'You'} set ${label || component} to ${valueText(value)}`

export function valueText(value: unknown): string {
  if (Array.isArray(value)) return value.map(valueText).join(', ') || 'none'
  if (typeof value !== 'object') return String(roundNumbers(value))
  return jsonOf(() => roundNumbers(value))?.replaceAll('"', '') ?? keyOfValue(value)
}

/** Names one state key of one component. */
export const changeKey = ({ ref, key }: Pick<AgentChange, 'ref' | 'key'>): string => `${ref}:${key}`

/** What the changed key holds by now; nothing once the component has gone. */
export function currentValue({ ref, key }: Pick<AgentChange, 'ref' | 'key'>): unknown {
  const instance = agentLayer.instanceOf?.(ref)
  return instance && valueAt(instance.get(), key)
}

export function sameChangeValue(a: unknown, b: unknown): boolean {
  if (sameValue(a, b)) return true
  const json = jsonOf(() => a)
  return json !== undefined && json === jsonOf(() => b)
}

/** What a key held when only the changes before the position were made. */
export function valueBefore(history: readonly LoggedChange[], position: number, key: string): unknown {
  const first = history.find(change => changeKey(change) === key)
  const last = history.findLast((change, index) => index < position && !change.reverted && changeKey(change) === key)
  return last ? last.value : first?.previous
}

/** Nothing for values that have no such text: an item's icon may lead back to the component that made it. */
function jsonOf(read: () => unknown): string | undefined {
  try {
    return JSON.stringify(read())
  } catch {
    return undefined
  }
}

function roundNumbers(value: unknown): unknown {
  if (typeof value === 'number') return Math.round(value * 100) / 100
  if (!isPlainObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, roundNumbers(field)]))
}
