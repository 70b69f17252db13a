import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import type { OtherNews, Row, ViewBinding } from '#core/records-spec.ts'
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

/** The topics of a view that its input and its viewer fill, for the events of its own module and of others. */
export const viewTopics = (
  contract: Contract,
  { events = [], topicFields, others = [] }: ViewBinding,
  input: Row,
): EventTopic[] =>
  [{ contract, events, topicFields }, ...others].flatMap(news =>
    topicsFor(news.contract, news.events, topicInput(news, input)),
  )

/** A row further down than this is seldom looked at, and each may cost a stream of its own. */
const MAX_FOLLOWED_ROWS = 20

/** The topics of what a view shows. */
export function rowTopics(
  contract: Contract,
  { events = [], followsRows }: ViewBinding,
  answer: unknown,
): (EventTopic & { readonly row: Row })[] {
  if (!followsRows) return []
  const list = rowsOf(answer)
  return (list ?? [answer].filter(isRecord)).slice(0, MAX_FOLLOWED_ROWS).flatMap(row => {
    // A list needs news of each row; its place would be the same for all, and for none while it is empty.
    const known = list ? { id: row.id } : row
    return topicsFor(contract, events, known).map(on => ({ ...on, row }))
  })
}

function topicInput({ topicFields: renamed = {} }: OtherNews, input: Row): Row {
  const fields = Object.entries(renamed).map(([placeholder, field]) => [
    placeholder,
    typeof field === 'string' ? input[field] : field(input),
  ])
  return { ...input, ...Object.fromEntries(fields) }
}

function rowsOf(answer: unknown): Row[] | undefined {
  const rows = isRecord(answer) ? answer.items : answer
  return Array.isArray(rows) ? rows.filter(isRecord) : undefined
}

/** An item that doesn't say which event it is belongs to every event of its topic. */
export function itemIsEvent(item: unknown, event: string): boolean {
  if (!isRecord(item)) return true
  const name = item.event ?? item.name
  return name === undefined || name === event
}

export const payloadOf = (item: unknown): unknown => (isRecord(item) && 'payload' in item ? item.payload : item)
