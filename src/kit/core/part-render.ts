import type { ElementType, ReactNode } from 'react'
import type { ComponentHandle, PartScope } from './component-handle.ts'
import type { PartsAround } from './component-instance.ts'
import { deepEqualValues, shallowEqual } from './equality.ts'
import type { AnyProps } from './merge-props.ts'
import { partAttrs, partPresent, partState } from './part-attributes.ts'
import type { Attributes, Part, PartProps } from './part.ts'
import type { PendingOptions } from './pending-options.ts'
import { valueAt } from './store.ts'

/** What a part looked like when it was rendered, and what from. */
export type PartRender = {
  readonly part: Part
  readonly handle: ComponentHandle
  readonly around: PartsAround
  readonly props: PartProps
  readonly isPresent: boolean
  readonly attributes: Attributes
  /** The part state, when the page's render functions get it, and the fields that they read. */
  readonly state: object | undefined
  readonly read: Set<string>
  /** Options that were shown before they were applied. */
  readonly preview: PendingOptions | undefined
  /** The component's raw state and its version. */
  readonly raw: object
  renders: number
  /** What React got, and what else it was made from. */
  node: ReactNode
  tag: ElementType | undefined
  elementProps: AnyProps | undefined
  scope: PartScope | undefined
}

const NO_ATTRIBUTES: Attributes = {}
const NOTHING_READ = new Set<string>()

export function takeRender(
  part: Part,
  handle: ComponentHandle,
  around: PartsAround,
  props: PartProps,
  needsState: boolean,
): PartRender {
  const { raw, renders } = part.store
  const { state, pending } = handle
  return handle.instance.view(
    state,
    () => {
      const isPresent = partPresent(part, props, state)
      return {
        part,
        handle,
        around,
        props,
        isPresent,
        attributes: isPresent ? partAttrs(part, props, state) : NO_ATTRIBUTES,
        state: isPresent && needsState ? partState(part, props, state) : undefined,
        read: needsState ? new Set() : NOTHING_READ,
        preview: pending?.isApplied ? undefined : pending,
        raw,
        renders,
        node: undefined,
        tag: undefined,
        elementProps: undefined,
        scope: undefined,
      }
    },
    around,
  )
}

/** Whether React would get the same: with the node that it has, it skips everything inside. */
export function isSameOutput(shown: PartRender, { tag, elementProps = NO_ATTRIBUTES, scope, ...render }: PartRender) {
  return (
    shown.tag === tag &&
    shown.scope === scope &&
    shown.props === render.props &&
    typeof elementProps.render !== 'function' &&
    typeof elementProps.children !== 'function' &&
    shallowEqual(shown.elementProps ?? NO_ATTRIBUTES, elementProps) &&
    shallowEqual(shown.attributes, render.attributes) &&
    sameFields(shown.read, shown.state, render.state)
  )
}

/** The part state for the page's render functions; what they read decides when the part renders again. */
export const watchReads = (state: object, read: Set<string>): object =>
  new Proxy(state, {
    get: (target, name) => {
      if (typeof name === 'string') read.add(name)
      return Reflect.get(target, name)
    },
  })

/** Whether the part would look different now. Without force, changes of live keys alone don't count for attributes. */
export function mustRender(part: Part, shown: PartRender, isForced = false): boolean {
  const { handle, around, props, read } = shown
  const { renders } = part.store
  const { state } = handle
  return handle.instance.view(
    state,
    () => {
      const isPresent = partPresent(part, props, state)
      if (isPresent !== shown.isPresent) return true
      if (!isPresent) return false
      if (read.size > 0 && !sameFields(read, shown.state, partState(part, props, state))) return true
      if (!isForced && renders === shown.renders) return false
      shown.renders = renders
      const direct = isForced ? undefined : part.declared.spec.direct?.names
      return !shallowEqual(shown.attributes, partAttrs(part, props, state), direct && (name => !direct.includes(name)))
    },
    around,
  )
}

export const sameFields = (read: ReadonlySet<string>, a: object = NO_ATTRIBUTES, b: object = NO_ATTRIBUTES) =>
  [...read].every(name => deepEqualValues(valueAt(a, name), valueAt(b, name)))
