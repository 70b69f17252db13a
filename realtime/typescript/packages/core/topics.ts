import { isRecord } from './json-schema.ts'

const TOPIC_FIELD_RE = /\{([^{}]+)\}/g

/** The names inside a template's placeholders, in order. */
export const topicFields = (template: string): string[] =>
  Array.from(template.matchAll(TOPIC_FIELD_RE), match => match[1] ?? '')

export const topicsOf = (event: { readonly topic: string | readonly string[] }): readonly string[] =>
  typeof event.topic === 'string' ? [event.topic] : event.topic

/** `places:{placeId}` with `{ placeId: 'p1' }` is `places:p1`. */
export function fillTopic(template: string, value: unknown): string {
  const fields = isRecord(value) ? value : {}
  return template.replace(TOPIC_FIELD_RE, (_, field: string) => String(fields[field]))
}
