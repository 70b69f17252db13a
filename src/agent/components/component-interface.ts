import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { DeclaredBehavior } from '#kit/core/declaring/declaration.ts'
import { valueAt } from '#kit/core/state/store.ts'

export type ComponentFunction = (...args: readonly unknown[]) => unknown

const VERBS =
  'open close toggle select clear next previous first last play pause show hide expand collapse increment decrement ' +
  'reset submit add remove insert'
const ACTION_NAME = new RegExp(`^(?:set(?=[A-Z])|(?:${VERBS.replaceAll(' ', '|')})(?![^A-Z]))`)

/** Shorter names for setters. */
const ALIASES: { readonly [alias: string]: readonly string[] | undefined } = {
  open: ['setOpen'],
  close: ['setOpen'],
  show: ['setOpen'],
  hide: ['setOpen'],
  toggle: ['setOpen', 'setChecked', 'setPressed'],
  select: ['setValue'],
}

/** Each kind's functions in their order, learned from one instance: asking another one would wake it. */
const functionNames = new WeakMap<DeclaredBehavior, readonly string[]>()

/** The functions that the component offers. */
function functionsOf(instance: ComponentInstance): readonly string[] {
  const { declaration } = instance
  const known = instance.owner.sleep && functionNames.get(declaration)
  if (known) return known
  const names = Object.entries(instance.api).flatMap(([name, value]) => (isFunction(value) ? [name] : []))
  functionNames.set(declaration, names)
  return names
}

/** A function of the component, or of its inside. */
export function functionOf(
  instance: ComponentInstance,
  name: string,
  isInternal = false,
): ComponentFunction | undefined {
  const { api } = instance
  const owner = isInternal ? valueAt(api, 'internal') : api
  if (typeof owner !== 'object' || owner === null) return undefined
  const found = valueAt(owner, name)
  return isFunction(found) ? (...args) => Reflect.apply(found, owner, args) as unknown : undefined
}

const isFunction = (value: unknown): value is ComponentFunction => typeof value === 'function'

/** The functions that agents are told of. */
export function offeredActions(instance: ComponentInstance): readonly string[] {
  const names = functionsOf(instance)
  const listed = instance.declaration.agent?.actions
  if (listed) return names.filter(name => listed.includes(name))
  return names.filter(name => ACTION_NAME.test(name) && !ALIASES[name]?.some(setter => names.includes(setter)))
}

/** Whether agents may call the function, also by a name that stands for another one. */
export function allowsAction(instance: ComponentInstance, name: string): boolean {
  if (!functionsOf(instance).includes(name)) return false
  const listed = instance.declaration.agent?.actions
  if (!listed) return ACTION_NAME.test(name)
  return listed.includes(name) || (ALIASES[name]?.some(setter => listed.includes(setter)) ?? false)
}

export const hasFunction = (instance: ComponentInstance, name: string): boolean => functionsOf(instance).includes(name)

/** The state key that a setter sets: "value" for "setValue". */
export function keyOfSetter(action: string): string | undefined {
  return /^set[A-Z]/.test(action) ? action.charAt(3).toLowerCase() + action.slice(4) : undefined
}

export const setterOf = (key: string): string => `set${key.charAt(0).toUpperCase()}${key.slice(1)}`
