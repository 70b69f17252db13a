import type { ChangeDetails, CommitDetails } from './change.ts'
import type { ChangeSource } from './change-source.ts'
import type { DeclaredBehavior } from './declaration.ts'
import type { ComponentInstance } from './component-instance.ts'
import type { Part } from './part.ts'

/** Where the agent layer listens; empty until it is there. */
export const instanceHooks: {
  /** Gives what unregisters the instance. */
  add?: (
    instance: ComponentInstance,
    parts: ReadonlyMap<string, Part>,
    declaration: DeclaredBehavior,
    options: () => object,
  ) => (() => void) | void
  change?: (id: string, key: string, value: unknown, details: ChangeDetails, previous: unknown) => void
  commit?: (id: string, key: string, value: unknown, details: CommitDetails) => void
  cancel?: (id: string, key: string, source: ChangeSource) => void
} = {}

type Kept = { readonly instance: WeakRef<ComponentInstance>; unregister: (() => void) | undefined }

/** Instances that started before the agent layer was there; it must not keep them alive. */
const earlier = new Set<Kept>()

/** Tells the agent layer of a started instance, now or once it is there. */
export function registerInstance(instance: ComponentInstance): (() => void) | undefined {
  if (instanceHooks.add) return add(instance)
  if (typeof document === 'undefined') return undefined
  const kept: Kept = { instance: new WeakRef(instance), unregister: undefined }
  earlier.add(kept)
  if (earlier.size % 1000 === 0) forgetCollected()
  return () => {
    earlier.delete(kept)
    kept.unregister?.()
  }
}

/** Hands the instances over that started earlier; called right after the hooks are set. */
export function adoptEarlierInstances() {
  for (const kept of earlier) {
    const instance = kept.instance.deref()
    if (instance) kept.unregister = add(instance)
  }
  earlier.clear()
}

const add = (instance: ComponentInstance) =>
  instanceHooks.add?.(instance, instance.owner.parts, instance.declaration, () => instance.options) ?? undefined

function forgetCollected() {
  for (const kept of earlier) if (!kept.instance.deref()) earlier.delete(kept)
}
