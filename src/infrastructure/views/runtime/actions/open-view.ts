import type { OperationInput } from '../../format/operation-input.ts'
import type { ViewAction } from '../../format/view-actions.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { ViewSource } from '../../format/view-sources.ts'
import type { ViewForm } from '../form/view-form.ts'
import type { ReadingState } from '../reading.ts'
import type { ViewReadings } from '../readings/view-readings.ts'
import type { ViewsOperations } from '../views-gateway.ts'
import type { ActionStore } from './action-state.ts'

/** What the screen of a view was opened with. */
export type ViewHost = {
  readonly gateway: ViewsOperations
  readonly revision: number
  /** The view isn’t saved, so it has no data. */
  readonly draft: boolean
  readonly readOnly: boolean
}

export type OpenView = {
  readonly view: ViewDefinition
  readonly readings: ViewReadings
  readonly form: ViewForm
  readonly state: ActionStore
  readonly host: () => ViewHost
}

/** A control that was pressed. */
export type Pressed = {
  readonly action: ViewAction
  readonly source: ViewSource
  readonly componentId: string
  readonly input: OperationInput
  readonly byAgent: boolean
  /** What was typed into a private field, for the actions that need it. */
  readonly secret: unknown
  /** The reading that was shown when the control was pressed. */
  readonly reading: ReadingState | undefined
}
