import { isRecord } from '#core/json-schema.ts'
import { RELAY_FAILED } from './relay-texts.ts'

/** How long the one message is that each peer sends. */
export const MESSAGE_BYTES = 256
/** A relay that carries more carries more than the check. */
const MAX_CARRIED_BYTES = 65_536

type Exchange = { readonly sentBytes: number; readonly receivedBytes: number }

/** What one peer's statistics prove of its exchange; nothing while they prove none. */
export function relayExchangeResult(statistics: Iterable<unknown>): Exchange | undefined {
  const entries = Array.from(statistics).filter(isRecord)
  const byId = (id: unknown, type: string) => entries.find(entry => entry.id === id && entry.type === type)
  const ofType = (type: string) => entries.filter(entry => entry.type === type)

  const selected = ofType('transport').filter(({ selectedCandidatePairId }) => selectedCandidatePairId)
  const pair = selected.length === 1 ? byId(selected[0]?.selectedCandidatePairId, 'candidate-pair') : undefined
  if (pair?.state !== 'succeeded') return undefined
  const local = byId(pair.localCandidateId, 'local-candidate')
  const remote = byId(pair.remoteCandidateId, 'remote-candidate')
  if (local?.candidateType !== 'relay' || remote?.candidateType !== 'relay') return undefined

  const { bytesSent, bytesReceived } = pair
  if (!isCarried(bytesSent) || !isCarried(bytesReceived)) throw new Error(RELAY_FAILED)
  const [channel, ...others] = ofType('data-channel')
  const isProven =
    bytesSent > 0 &&
    bytesReceived > 0 &&
    others.length === 0 &&
    channel?.state === 'open' &&
    channel.bytesSent === MESSAGE_BYTES &&
    channel.bytesReceived === MESSAGE_BYTES &&
    channel.messagesSent === 1 &&
    channel.messagesReceived === 1
  return isProven ? { sentBytes: MESSAGE_BYTES, receivedBytes: MESSAGE_BYTES } : undefined
}

const isCarried = (bytes: unknown): bytes is number =>
  typeof bytes === 'number' && Number.isInteger(bytes) && bytes >= 0 && bytes <= MAX_CARRIED_BYTES
