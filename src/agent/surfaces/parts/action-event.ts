import { isRecord } from '#core/json-schema.ts'

export type ActionEvent = { readonly name: string; readonly context: unknown }

/** What an action sends back, as its author wrote it. */
export function eventOf(action: unknown): ActionEvent | undefined {
  const event = isRecord(action) ? action.event : undefined
  return isRecord(event) && typeof event.name === 'string' ? { name: event.name, context: event.context } : undefined
}
