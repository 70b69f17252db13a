import type { CommitDetails } from '../state/change.ts'
import type { ChangeSource } from '../state/change-source.ts'
import type { DeclaredBehavior } from './declaration.ts'
import type { ComponentInstance } from './component-instance.ts'
import { whenIdle } from '../state/later.ts'
import type { Part } from '../parts/part.ts'

/** Where the agent layer listens; empty until it is there. */
export const instanceHooks: {
  /** Gives what unregisters the instance. */
  add?: (
    instance: ComponentInstance,
    /** In the order in which their elements were last attached. */
    parts: () => readonly Part[],
    declaration: DeclaredBehavior,
    options: () => object,
  ) => (() => void) | void
  change?: (id: string, key: string, value: unknown, details: CommitDetails, previous: unknown) => void
  commit?: (id: string, key: string, value: unknown, details: CommitDetails) => void
  cancel?: (id: string, key: string, source: ChangeSource) => void
} = {}

/** Instances that started before the agent layer was there; it must not keep them alive. */
const earlier = new Set<WeakRef<ComponentInstance>>()
/** Those since the last idle moment: a weak reference for each would hold up a page that is being built. */
let latest = new Set<ComponentInstance>()
/** How many references there may be until it is worth to look for those whose instance is gone. */
let room = 1000

/** Tells the agent layer of a started instance, now or once it is there. */
export function registerInstance(instance: ComponentInstance) {
  if (instanceHooks.add) return add(instance)
  if (typeof document === 'undefined') return
  if (latest.size === 0) {
    // A set that grows and shrinks chains its old tables, and with them instances that are long gone.
    latest = new Set()
    whenIdle(keepWeakly)
  }
  latest.add(instance)
}

export function unregisterInstance(instance: ComponentInstance) {
  latest.delete(instance)
  if (instance.reference) earlier.delete(instance.reference)
  instance.unregister?.()
  instance.unregister = undefined
}

/** Hands the instances over that started earlier; called right after the hooks are set. */
export function adoptEarlierInstances() {
  keepWeakly()
  for (const reference of earlier) {
    const instance = reference.deref()
    if (instance) add(instance)
  }
  earlier.clear()
}

function add(instance: ComponentInstance) {
  const parts = () => instance.owner.parts.list()
  const unregister = instanceHooks.add?.(instance, parts, instance.declaration, () => instance.options)
  instance.unregister = unregister ?? undefined
}

function keepWeakly() {
  for (const instance of latest) {
    instance.reference ??= new WeakRef(instance)
    earlier.add(instance.reference)
  }
  latest.clear()
  if (earlier.size < room) return
  for (const reference of earlier) if (!reference.deref()) earlier.delete(reference)
  room = Math.max(1000, earlier.size * 2)
}
