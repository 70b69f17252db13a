import type { ElementType, ReactNode } from 'react'
import type { ComponentHandle, PartScope } from './component-handle.ts'
import type { PartsAround } from '../declaring/component-instance.ts'
import { deepEqualValues, shallowEqual } from '../state/equality.ts'
import type { AnyProps } from './merge-props.ts'
import { partAttrs, partPresent, partState } from '../parts/part-attributes.ts'
import type { Attributes, Part, PartProps } from '../parts/part.ts'
import type { PendingOptions } from './pending-options.ts'
import { valueAt } from '../state/store.ts'

const NO_ATTRIBUTES: Attributes = {}
const NOTHING_READ = new Set<string>()

/**
 * What a part looked like when it was rendered, and what from. A class, since V8 puts what a literal makes, and all that
 * is made for it, among the old objects once many of them lived long: that costs more, and they stay for longer.
 */
export class PartRender {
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
  node: ReactNode = undefined
  tag: ElementType | undefined = undefined
  elementProps: AnyProps | undefined = undefined
  scope: PartScope | undefined = undefined

  constructor(
    part: Part,
    handle: ComponentHandle,
    around: PartsAround,
    props: PartProps,
    state: object,
    needsState: boolean,
  ) {
    this.part = part
    this.handle = handle
    this.around = around
    this.props = props
    this.raw = part.store.raw
    this.renders = part.store.renders
    this.preview = handle.pending?.isApplied ? undefined : handle.pending
    this.isPresent = partPresent(part, props, state)
    this.attributes = this.isPresent ? partAttrs(part, props, state) : NO_ATTRIBUTES
    this.state = this.isPresent && needsState ? partState(part, props, state) : undefined
    this.read = needsState ? new Set() : NOTHING_READ
  }
}

export function takeRender(
  part: Part,
  handle: ComponentHandle,
  around: PartsAround,
  props: PartProps,
  needsState: boolean,
): PartRender {
  const { state, instance } = handle
  return instance.view(state, () => new PartRender(part, handle, around, props, state, needsState), around)
}

/** Whether React would get the same: with the node that it has, it skips everything inside. */
export function isSameOutput(shown: PartRender, render: PartRender): boolean {
  const { elementProps = NO_ATTRIBUTES } = render
  return (
    shown.tag === render.tag &&
    shown.scope === render.scope &&
    shown.props === render.props &&
    typeof elementProps.render !== 'function' &&
    typeof elementProps.children !== 'function' &&
    shallowEqual(shown.elementProps ?? NO_ATTRIBUTES, elementProps) &&
    shallowEqual(shown.attributes, render.attributes) &&
    sameFields(shown, render)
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
export function mustRender(shown: PartRender, isForced = false): boolean {
  const { part, handle, around, props, read } = shown
  const { spec } = part.declared
  const isLiveOnly = !isForced && part.store.renders === shown.renders
  if (isLiveOnly && read.size === 0 && !spec.present) return false
  const now = takeRender(part, handle, around, props, read.size > 0)
  if (now.isPresent !== shown.isPresent) return true
  if (!now.isPresent || isLiveOnly) return !sameFields(shown, now)
  shown.renders = now.renders
  const direct = isForced ? undefined : spec.direct?.names
  const counts = direct && ((name: string) => !direct.includes(name))
  return !sameFields(shown, now) || !shallowEqual(shown.attributes, now.attributes, counts)
}

/** Whether the part state has the same values where the page's render functions read it. */
function sameFields({ read, state: a = NO_ATTRIBUTES }: PartRender, { state: b = NO_ATTRIBUTES }: PartRender) {
  for (const name of read) if (!deepEqualValues(valueAt(a, name), valueAt(b, name))) return false
  return true
}
