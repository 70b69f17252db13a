import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { agentText } from './agent-text.ts'
import { hasFunction } from './component-interface.ts'
import { controlledKeys, REDACTED, shownValue, wholeState } from './component-state.ts'
import { errorText } from './error-text.ts'
import type { AgentEntry, ShownComponent, ShownPart } from './shown-component.ts'

export type Fields = { readonly [key: string]: unknown }

const SETTINGS = ['min', 'max', 'step', 'placeholder', 'query', 'multiple', 'required', 'errors']

/** The component's value and settings, what it waits for and what went wrong, as far as agents may know. */
export function recordValues(component: ShownComponent): Fields {
  const { entry, instance } = component
  const state = instance.get()
  const error = errorText(valueAt(state, 'error'))
  return {
    ...valuesOf(entry, instance, state),
    ...settingsOf(component, state),
    ...(valueAt(state, 'pending') === true && { pending: true }),
    ...(error !== undefined && { error: entry.isSecret ? REDACTED : error }),
  }
}

function valuesOf(entry: AgentEntry, instance: ComponentInstance, state: object): Fields {
  const { component, declaration } = entry
  const keys = controlledKeys(declaration, state)
  const isReadOnly = 'value' in state && !keys.includes('value') && !hasFunction(instance, 'setValue')
  // A checkbox has the value that a form would submit, which usually says nothing.
  const isUsual = (component === 'checkbox' || component === 'switch') && valueAt(state, 'value') === 'on'
  const shown = isReadOnly && !isUsual ? [...keys, 'value'] : keys
  return Object.fromEntries(shown.map(key => [key, readableValue(entry, instance, key)]))
}

/** The value of a state key as agents get it. */
export function readableValue(entry: AgentEntry, instance: ComponentInstance, key: string): unknown {
  return toData(instance, shownValue(entry, key, valueAt(instance.get(), key) ?? null))
}

/** An item may hold an icon that leads back to what drew it: then its key stands for it. */
function toData(instance: ComponentInstance, value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value
  try {
    JSON.stringify(value)
    return value
  } catch {
    return Array.isArray(value) ? value.map(item => toData(instance, item)) : instance.keyOf(value)
  }
}

function settingsOf({ entry, parts }: ShownComponent, state: object): Fields {
  const whole = wholeState(parts)
  const fields = SETTINGS.flatMap(key => {
    const value = valueAt(state, key) ?? valueAt(whole, key)
    if (isEmpty(value)) return []
    if (key === 'errors') return [[key, errorsOf(value, parts, entry.isSecret)]]
    return [[key, key === 'query' && entry.isSecret ? REDACTED : value]]
  })
  return Object.fromEntries(fields) as Fields
}

export const isEmpty = (value: unknown) =>
  value === undefined ||
  value === null ||
  value === '' ||
  value === false ||
  (typeof value === 'object' && Object.keys(value).length === 0)

/** Errors are listed by the ids of the parts that show them, or as they are by what they belong to. */
function errorsOf(errors: unknown, parts: readonly ShownPart[], isSecret: boolean): unknown {
  const textOf = (error: unknown) => {
    if (isSecret) return REDACTED
    const part = parts.find(({ el }) => el.id !== '' && el.id === error)
    return part ? agentText(part.el) : (errorText(error) ?? '')
  }
  if (Array.isArray(errors)) return errors.map(textOf)
  return Object.fromEntries(Object.entries(errors as object).map(([key, error]) => [key, textOf(error)]))
}
