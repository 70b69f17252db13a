import { type Context, createContext, useContext } from 'react'
import type { ComponentHandle, PartScope } from '../react/component-handle.ts'
import type { SlotPropSpec } from '../declaring/declaration.ts'
import type { AnyFactory } from '../declaring/define-component.ts'
import type { PartProps } from './part.ts'

/** How the parts of one component find their instance and each other on the page. */
type PartScopes = {
  readonly context: Context<PartScope | undefined>
  /** Slots whose properties the parts inside them use. */
  readonly providing: Set<string>
  /** Slots whose parts are identified by a value. */
  readonly keyed: ReadonlySet<string>
}

const scopes = new WeakMap<AnyFactory, PartScopes>()

export function scopesOf(factory: AnyFactory): PartScopes {
  const known = scopes.get(factory)
  if (known) return known
  const slots = Object.entries(factory.slots)
  const props = slots.flatMap(([slot, { props: specs = {} }]) => Object.values(specs).map(spec => ({ slot, spec })))
  const made = {
    context: createContext<PartScope | undefined>(undefined),
    providing: new Set(props.flatMap(({ spec }) => sourceOf(spec)?.slot ?? [])),
    keyed: new Set(props.flatMap(({ slot, spec }) => (kindOf(spec) === 'key' ? slot : []))),
  }
  scopes.set(factory, made)
  return made
}

export const kindOf = (spec: SlotPropSpec) => (typeof spec === 'object' ? spec.kind : spec)

/** The enclosing slot from which a property is taken, and what it is called there. */
export function sourceOf(spec: SlotPropSpec) {
  if (typeof spec !== 'object' || !spec.from) return undefined
  const [slot = '', property] = spec.from.split('.')
  return { slot, property, isRequired: spec.required ?? false }
}

/** Lets parts inside the slot use its properties, where the declaration doesn't say so. */
export function markProviding(factory: AnyFactory, slot: string) {
  scopesOf(factory).providing.add(slot)
}

/** The nearest enclosing instance of the component. */
export const useHandle = <F extends AnyFactory>(factory: F): ComponentHandle<F> | undefined =>
  useContext(scopesOf(factory).context)?.handle as ComponentHandle<F> | undefined

function useRequiredHandle<F extends AnyFactory>(factory: F): ComponentHandle<F> {
  const handle = useHandle(factory)
  if (!handle) throw new Error(`The ${factory.name} parts must be used inside their root.`)
  return handle
}

/** The properties of the nearest enclosing part of the slot. */
const useEnclosingPartProps = (factory: AnyFactory, slot: string): PartProps | undefined =>
  useContext(scopesOf(factory).context)?.around[slot]

export { useEnclosingPartProps as enclosingPartProps, useRequiredHandle as requireHandle }
