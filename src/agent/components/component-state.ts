import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { DeclaredBehavior } from '#kit/core/declaring/declaration.ts'
import { partState } from '#kit/core/parts/part-attributes.ts'
import { valueAt } from '#kit/core/state/store.ts'
import type { AgentEntry, ShownPart } from './shown-component.ts'

export const REDACTED = '[redacted]'
const USUALLY_CONTROLLED = ['open', 'value', 'checked']
const NEVER_PRIVATE = new Set(['open', 'visible'])

/** The state keys that agents take as the component's value. */
export function controlledKeys(
  { controlled = USUALLY_CONTROLLED }: DeclaredBehavior,
  state: object,
): readonly string[] {
  return controlled.filter(key => key in state)
}

/** The key whose value an agent would compare with what it expects. */
export function checkedKey(declaration: DeclaredBehavior, state: object): string | undefined {
  const keys = controlledKeys(declaration, state)
  return ['checked', 'value'].find(key => keys.includes(key))
}

/** The value as agents may see it: of a private one only whether there is any. */
export function shownValue({ isSecret }: Pick<AgentEntry, 'isSecret'>, key: string, value: unknown): unknown {
  return isSecret && !NEVER_PRIVATE.has(key) && !isBlank(value) ? REDACTED : value
}

const isBlank = (value: unknown) => value === null || value === undefined || value === ''

/** The state of the part that stands for the whole component. */
export function wholeState(parts: readonly ShownPart[]): object {
  const whole = parts.find(({ slot, key }) => key === '' && WHOLE.has(slot))
  return whole ? partState(whole.part) : {}
}

const WHOLE = new Set(['root', 'group', 'set'])

export const isOpen = (instance: ComponentInstance): boolean => valueAt(instance.get(), 'open') === true
