import type { ChangeReason, ChangeSource } from './change-source.ts'
import type { ComponentInstance } from '../declaring/component-instance.ts'

/** A state change of a mounted component, as people and agents read of it. */
export type AgentChange = {
  /** The agent layer's name for the component. */
  readonly ref: string
  /** The kind of the component, and the id of its instance. */
  readonly component: string
  readonly id: string
  readonly key: string
  readonly value: unknown
  readonly previous: unknown
  readonly reason: ChangeReason
  readonly source: ChangeSource
  /** What the component is called, and the text of the list or table row that it stands in. */
  readonly label?: string
  readonly row?: string
}

/** Gets the change and the connected parts of the component. */
export type AgentChangeListener = (change: AgentChange, parts: readonly { readonly el?: HTMLElement }[]) => void

/** What the agent layer knows of mounted components; empty until it is there. */
export const agentLayer: {
  /** With `live`, also each step of a gesture that the person hasn't finished. */
  subscribeAgentChanges?: (listener: AgentChangeListener, live: boolean) => () => void
  /** The elements of a component's parts that are in the document, in the order of their registration. */
  refElements?: (ref: string) => readonly HTMLElement[]
  instanceOf?: (ref: string) => ComponentInstance | undefined
} = {}
