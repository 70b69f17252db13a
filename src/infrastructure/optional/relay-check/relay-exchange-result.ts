import { isRecord } from '#core/json-schema.ts'
import { RELAY_FAILED } from './relay-texts.ts'

/** How long the one message is that each peer sends. */
export const MESSAGE_BYTES = 256
/** A relay that carries more carries more than the check. */
const MAX_CARRIED_BYTES = 65_536

type Entry = Readonly<Record<string, unknown>>
type Exchange = { readonly sentBytes: number; readonly receivedBytes: number }

/** What one peer's statistics prove of its exchange; nothing while they prove none. */
export function relayExchangeResult(statistics: Iterable<unknown>): Exchange | undefined {
  const entries = Array.from(statistics).filter(isRecord)
  const byId = (id: unknown, type: string) => entries.find(entry => entry.id === id && entry.type === type)
  const ofType = (type: string) => entries.filter(entry => entry.type === type)

  const isRelayed = ({ localCandidateId, remoteCandidateId }: Entry) =>
    byId(localCandidateId, 'local-candidate')?.candidateType === 'relay' &&
    byId(remoteCandidateId, 'remote-candidate')?.candidateType === 'relay'

  const selected = ofType('transport').filter(({ selectedCandidatePairId }) => selectedCandidatePairId)
  const pair = selected.length === 1 ? byId(selected[0]?.selectedCandidatePairId, 'candidate-pair') : undefined
  if (pair?.state !== 'succeeded' || !isRelayed(pair)) return undefined

  // With several networks, each direction may have a pair of its own, and a better one may take over.
  const relayed = ofType('candidate-pair').filter(isRelayed)
  const bytesSent = carriedBytes(relayed.map(one => one.bytesSent))
  const bytesReceived = carriedBytes(relayed.map(one => one.bytesReceived))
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

function carriedBytes(counts: readonly unknown[]): number {
  let sum = 0
  for (const count of counts) {
    if (typeof count !== 'number' || !Number.isInteger(count) || count < 0) throw new Error(RELAY_FAILED)
    sum += count
  }
  if (sum > MAX_CARRIED_BYTES) throw new Error(RELAY_FAILED)
  return sum
}
