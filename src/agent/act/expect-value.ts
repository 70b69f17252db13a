import { valueAt } from '#kit/core/state/store.ts'
import { hasFunction } from '../components/component-interface.ts'
import { componentItems, pageItems, textOfValue } from '../components/component-items.ts'
import { checkedKey, REDACTED, shownValue } from '../components/component-state.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import { holdsWords } from '../finding/words.ts'
import { isMatch } from './is-match.ts'
import { jsonText } from './json-text.ts'
import { calledIn } from './step-run.ts'

/** Fails unless the component has the value, by itself or by its label, or its row says it. */
export function expectValue(component: ShownComponent, expected: unknown): null {
  const { entry, instance, parts } = component
  const state = instance.get()
  const isReadOnly = 'value' in state && !hasFunction(instance, 'setValue')
  const key = checkedKey(entry.declaration, state) ?? (isReadOnly ? 'value' : undefined)
  const value = key && valueAt(state, key)
  if (key && shownValue(entry, key, value) === REDACTED) {
    throw new AgentError(`${calledIn(component)} is private, so expect can't check it.`)
  }
  const { label = '', row } = entry
  if (typeof expected === 'string' && holdsWords(`${label} ${row ?? ''}`, expected)) return null
  if (key && isMatch(value, expected)) return null
  const items = [...(componentItems(instance) ?? []), ...pageItems(parts)]
  const shown = [value]
    .flat()
    .map(each => items.find(item => item.value === textOfValue(instance, each))?.label ?? each)
  if (key && isMatch(shown, expected)) return null
  const is = key === undefined || (typeof expected === 'string' && row) ? row : value
  throw new AgentError(`${calledIn(component)} is ${jsonText(is)}, not ${jsonText(expected)}.`)
}
