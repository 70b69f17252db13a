import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { fillTopic, topicFields, topicsOf } from '#core/topics.ts'

export type EventTopic = { readonly event: string; readonly topic: string }

/** The topics on which the events arrive, as far as the input says which they are. */
export function topicsFor(contract: Contract, events: readonly string[], input: unknown): EventTopic[] {
  const fields = isRecord(input) ? input : {}
  return events.flatMap(event => {
    const spec = contract.events[event]
    const templates = spec ? topicsOf(spec) : []
    return templates
      .filter(template => topicFields(template).every(field => fields[field] !== undefined))
      .map(template => ({ event, topic: fillTopic(template, fields) }))
  })
}

/** An item that doesn't say which event it is belongs to every event of its topic. */
export function itemIsEvent(item: unknown, event: string): boolean {
  if (!isRecord(item)) return true
  const name = item.event ?? item.name
  return name === undefined || name === event
}

export const payloadOf = (item: unknown): unknown => (isRecord(item) && 'payload' in item ? item.payload : item)
