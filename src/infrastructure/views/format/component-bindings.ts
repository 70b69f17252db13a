import { isRecord } from '#core/json-schema.ts'
import { bindingPathsOf, pathOf } from '#src/agent/surfaces/bindings.ts'
import type { ViewComponent } from './view-components.ts'

/** Where the value is bound to, when it is. */
export const boundPath = (value: unknown) => pathOf(value, '')

/** The form field to which the value is bound. */
export function boundField(value: unknown): string | undefined {
  const path = boundPath(value)
  return path?.startsWith('/form/') ? path.slice('/form/'.length) : undefined
}

/** All that a value is bound to; what reads a table's row stands under "row". */
export const allPathsIn = (value: unknown) => bindingPathsOf(value, 'row')

/** The property in which a control keeps what a person enters. */
export const valueProperty = (component: ViewComponent) => FIELD_PROPERTIES.get(component.component)

const FIELD_PROPERTIES: ReadonlyMap<string, string> = new Map([
  ['Input', 'value'],
  ['NumberInput', 'value'],
  ['Select', 'value'],
  ['Checkbox', 'checked'],
  ['Choice', 'picked'],
])

/** What a component sends when it, or one of its rows, is pressed. */
export function actionOf({ component, action, rowAction }: ViewComponent): unknown {
  if (component !== 'Table') return action
  return isRecord(rowAction) ? rowAction.action : undefined
}

export function eventNameOf(action: unknown): string | undefined {
  const event = isRecord(action) ? action.event : undefined
  return isRecord(event) && typeof event.name === 'string' ? event.name : undefined
}
