import { waitForRetry } from '#live/retry.ts'
import type { RelayObservation } from '../../views/runtime/turn-key.ts'
import { relayExchangeResult } from './relay-exchange-result.ts'
import { connectPeers, relayPeer, type RelayCheck, type RelayPeer } from './relay-peers.ts'
import { RELAY_CANCELLED, RELAY_FAILED } from './relay-texts.ts'

const POLL_MS = 200

/** Its message is for the person. */
class RelayCheckError extends Error {}

type RelaySeen = Omit<RelayObservation, 'cleanup'>

/** Connects two peers of this page through the relay alone, and has each send the other a message. */
export async function runRelayCheck(
  iceServers: RTCIceServer[],
  signal: AbortSignal,
  onProgress: (sentence: string) => void,
): Promise<RelaySeen> {
  const end = new AbortController()
  const opened: { close(): void }[] = []
  const { promise: broken, reject } = Promise.withResolvers<never>()
  const cancel = () => reject(new RelayCheckError(RELAY_CANCELLED))
  const check: RelayCheck = {
    ended: end.signal,
    onProgress,
    fail: cause => reject(new RelayCheckError(RELAY_FAILED, { cause })),
    closeLater(one) {
      opened.push(one)
      return one
    },
  }
  signal.addEventListener('abort', cancel, { signal: end.signal })
  if (signal.aborted) cancel()
  try {
    return await Promise.race([broken, exchangeMessages(iceServers, check)])
  } catch (error) {
    throw error instanceof RelayCheckError ? error : new RelayCheckError(RELAY_FAILED, { cause: error })
  } finally {
    end.abort()
    for (const one of opened) one.close()
  }
}

async function exchangeMessages(iceServers: RTCIceServer[], check: RelayCheck): Promise<RelaySeen> {
  const first = relayPeer(iceServers, check)
  const second = relayPeer(iceServers, check)
  await connectPeers(first, second, check)
  while (true) {
    await waitForRetry(POLL_MS, check.ended)
    check.ended.throwIfAborted()
    const [one, two] = await Promise.all([exchangeOf(first), exchangeOf(second)])
    if (!one || !two) continue
    return {
      observedAt: Date.now(),
      localCandidateType: 'relay',
      remoteCandidateType: 'relay',
      sentBytes: one.sentBytes + two.sentBytes,
      receivedBytes: one.receivedBytes + two.receivedBytes,
    }
  }
}

async function exchangeOf({ connection, accepted }: RelayPeer) {
  const statistics: unknown[] = []
  const report = await connection.getStats()
  report.forEach(entry => statistics.push(entry))
  const result = relayExchangeResult(statistics)
  return accepted ? result : undefined
}
