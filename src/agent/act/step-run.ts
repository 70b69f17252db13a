import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { AgentItem } from '../components/component-items.ts'
import { nameOf, type ShownComponent, type ShownPart } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import type { AgentPage } from '../finding/agent-page.ts'
import type { ActStep } from './act-input.ts'
import type { Consequences } from './consequences.ts'

/** What a popup held when it was opened to be read. */
export type PopupItems = {
  readonly items: readonly AgentItem[]
  readonly disabled: ReadonlySet<string>
  readonly parts: readonly ShownPart[]
}

/** One step while it runs. */
export type StepRun = {
  readonly page: AgentPage
  readonly step: ActStep
  /** What was agreed to: arguments, with the text that a person was shown. */
  readonly approved: Set<string>
  readonly consequences: Consequences
  readonly popups: Map<ComponentInstance, PopupItems>
  /** Whether a change that takes another one back is still wanted. */
  readonly isWanted?: () => boolean
}

/** What is to be done to a component. */
export type PlannedAction = {
  readonly component: ShownComponent
  readonly action: string
  readonly args: readonly unknown[]
}

/** A component as most messages name it: "Volume (c3)". */
export const calledIn = ({ entry }: ShownComponent): string => `${nameOf(entry)} (${entry.ref})`
export const kindOf = ({ entry }: ShownComponent): string => `${entry.component} ${entry.ref}`

/** A change that takes another one back is no longer wanted once something newer happened. */
export function checkWanted({ isWanted }: StepRun, { entry }: ShownComponent) {
  if (isWanted?.() === false) {
    throw new AgentError(`The restoration of ${entry.ref} was superseded by a newer change.`)
  }
}
