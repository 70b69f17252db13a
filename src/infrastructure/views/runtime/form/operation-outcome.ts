import { isRecord } from '#core/json-schema.ts'
import type { Reading } from '../reading.ts'
import { cleanText } from '../readings/failed-reading.ts'

const MAX_REASON = 300
const UNCERTAIN: ReadonlySet<unknown> = new Set(['conflict', 'unavailable', 'unknown'])
const SAVED: ReadonlySet<unknown> = new Set(['file-saved', 'key-saved', 'cell-saved'])

/** Whether nobody can say that an operation was done. */
export const isUncertain = ({ data }: Reading) => isRecord(data) && UNCERTAIN.has(data.kind)

/** What a person reads of an operation's result. It claims no more than the result does. */
export function operationOutcomeText({ data }: Reading, hasFormSource: boolean, isRefreshed: boolean): string {
  const outcome = isRecord(data) ? data : {}
  const reason = typeof outcome.reason === 'string' ? cleanText(outcome.reason, MAX_REASON) : ''
  const confirmed = confirmedText(outcome, reason)
  if (confirmed) return isGraphIncomplete(outcome) ? `${confirmed} ${GRAPH_INCOMPLETE}` : confirmed
  const kept = hasFormSource
    ? ' Your edits are kept. Refresh the reading, then reload the form before trying again.'
    : ''
  if (outcome.kind === 'conflict') return `${reason || 'The resource changed after it was loaded.'}${kept}`
  if (outcome.kind === 'unavailable') return `${reason || 'This operation is unavailable.'}${kept}`
  if (outcome.kind === 'unknown') {
    return [reason, 'The result is uncertain. Check the resource before trying again.'].filter(Boolean).join(' ')
  }
  if (!SAVED.has(outcome.kind)) return 'Operation returned a result.'
  if (!hasFormSource) return 'Saved.'
  return isRefreshed
    ? 'Saved. Reload the form to edit the latest version.'
    : 'Saved. Refresh the reading, then reload the form before editing again.'
}

const GRAPH_INCOMPLETE = 'Connection discovery is incomplete; refresh connections before relying on the graph.'

function confirmedText({ kind, verification }: Readonly<Record<string, unknown>>, reason: string): string | undefined {
  if (kind === 'accepted') return reason || 'Command accepted. The resource state hasn’t been verified.'
  if (verification !== 'verified') return undefined
  if (kind === 'resource-connected') {
    return 'The resource identity was verified and connected to this project. Configuration and health weren’t verified.'
  }
  return kind === 'resource-verified'
    ? 'The supplied fields match a fresh resource reading. Other effects and health weren’t verified.'
    : undefined
}

const isGraphIncomplete = ({ graphRefresh }: Readonly<Record<string, unknown>>) =>
  isRecord(graphRefresh) && ['partial', 'unavailable', 'conflict'].includes(String(graphRefresh.status))
