import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import type { RecordBinding, Row } from '#core/records-spec.ts'
import { checkShape } from '../check-shape.ts'
import { payloadOf } from '../event-topics.ts'
import type { MergedRows } from './merged-rows.ts'
import type { RowReader } from './read-rows.ts'

type Change = { readonly remove: string[] } | { readonly upsert: Row[] }

/** What an event says about the rows of a record. */
export function changeOfEvent(
  contract: Contract,
  binding: RecordBinding,
  readRows: RowReader,
  event: string,
  item: unknown,
): Change {
  const schema = contract.events[event]?.payload
  if (!schema) return { upsert: [] }
  const payload = checkShape(schema, payloadOf(item), `${contract.name}.${event} event`)
  if (binding.removes?.includes(event) && isRecord(payload)) return { remove: [String(payload[binding.key])] }
  return { upsert: readRows(payload, contract.json.events[event]) }
}

/**
 * Collects the changes of one turn, and merges and stores them together: after a lost connection hundreds of events
 * come at once.
 */
export function changeQueue(merged: Pick<MergedRows, 'upsert' | 'remove'>): (change: Change) => void {
  let waiting: Change[] = []

  const flush = () => {
    const changes = waiting
    waiting = []
    for (const change of changes) {
      if ('remove' in change) merged.remove(change.remove)
      else merged.upsert(change.upsert)
    }
  }

  return change => {
    if (waiting.length === 0) queueMicrotask(flush)
    const last = waiting.at(-1)
    if (last && 'remove' in last && 'remove' in change) last.remove.push(...change.remove)
    else if (last && 'upsert' in last && 'upsert' in change) last.upsert.push(...change.upsert)
    else waiting.push(change)
  }
}
