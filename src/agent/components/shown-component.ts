import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { DeclaredBehavior } from '#kit/core/declaring/declaration.ts'
import type { Part } from '#kit/core/parts/part.ts'

/** What the registry knows of a mounted component. */
export type AgentEntry = {
  /** The component's name for agents, such as "c12". */
  ref: string
  /** The id of its instance. */
  readonly id: string
  /** Its kind, such as "select". */
  readonly component: string
  readonly declaration: DeclaredBehavior
  /** The registry keeps no component alive. */
  readonly instance: WeakRef<ComponentInstance>
  /** That of the person to whom it was shown. */
  readonly session: AbortSignal
  /** Its values are private; once that is so, it stays so. */
  isSecret: boolean
  /** Agents neither see nor touch it. */
  isOffLimits: boolean
  label: string | undefined
  row: string | undefined
  /** The names of the sections around it, the outermost first. */
  sections: readonly string[]
  /** Components with the same one take over each other's ref, one after the other. */
  key: string | undefined
  wasShown: boolean
  /** Its state when it was last seen on the page. */
  seen: object | undefined
  /** Its place in the latest listing. */
  listed: number
  /** Values that a person began to change and hasn't let go of, as they were before. */
  readonly started: Map<string, unknown>
}

/** A part whose element was in the document when it was looked at. */
export type ShownPart = Pick<Part, 'slot' | 'key' | 'props'> & { readonly el: HTMLElement; readonly part: Part }

/** A component with its parts in the order of their registration. */
export type ShownComponent = {
  readonly entry: AgentEntry
  readonly instance: ComponentInstance
  readonly parts: readonly ShownPart[]
}

export function connectedParts(instance: ComponentInstance): readonly ShownPart[] {
  const parts: ShownPart[] = []
  for (const part of instance.owner.parts.list()) {
    const { slot, key, props, el } = part
    if (el?.isConnected) parts.push({ slot, key, props, el, part })
  }
  return parts
}

/** The one part of a slot that has no key. */
export const unkeyedPart = (parts: readonly ShownPart[], slot: string): ShownPart | undefined =>
  parts.find(part => part.slot === slot && part.key === '')

export const partsInSlot = (parts: readonly ShownPart[], slot: string): readonly ShownPart[] =>
  parts.filter(part => part.slot === slot)

/** What the component is there for, where the page says so. */
export const subjectOf = (parts: readonly ShownPart[]): HTMLElement | undefined =>
  parts.find(({ el }) => el.dataset['agentSubject'])?.el

/** How messages call a component. */
export const nameOf = ({ label, component }: Pick<AgentEntry, 'label' | 'component'>): string => label || component

/** Whether the component lies inside a part of the other one. */
export const holdsComponent = (outer: ShownComponent, inner: ShownComponent): boolean =>
  outer.parts.some(({ el }) => inner.parts.some(part => part.el !== el && el.contains(part.el)))
