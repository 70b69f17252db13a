import { z } from '#core/zod.ts'
import { waitForRetry } from '#live/retry.ts'
import { TURN_RELAY } from '#modules/infrastructure/turn.ts'
import type { RelayObservation, TurnKeyRef } from '../../views/runtime/turn-key.ts'
import { RELAY_CANCELLED, RELAY_FAILED } from './relay-texts.ts'
import { runRelayCheck } from './run-relay-check.ts'
import { postTurnAction } from './turn-requests.ts'

const CHECK_WITHIN_MS = 15_000
const HEARTBEAT_MS = 2000
const MAX_LEASE_MS = 60_000

const credential = z.string().regex(/^[\x21-\x7E]{1,1024}$/)
const turnLease = z.strictObject({
  leaseId: z.uuid(),
  expiresAt: z.int().positive(),
  iceServers: z.tuple([z.strictObject({ urls: z.literal(TURN_RELAY), username: credential, credential })]),
})

const finished = z.object({ cleanup: z.enum(['revocation-accepted', 'expiry-only', 'unknown']) })

/** Proves that an assigned key's relay carries data, with credentials that last a minute at most. */
export async function checkTurnRelay(
  backend: string,
  groupId: string,
  key: TurnKeyRef,
  caller: AbortSignal,
  onProgress: (sentence: string) => void,
): Promise<RelayObservation> {
  const lease = { groupId, leaseId: crypto.randomUUID() }
  const stop = new AbortController()
  const signal = AbortSignal.any([caller, stop.signal, AbortSignal.timeout(CHECK_WITHIN_MS)])
  const keepCurrent = () => postTurnAction(backend, { action: 'current', ...lease }, signal)

  const check = async () => {
    onProgress('Requesting private short-lived credentials for the assigned key…')
    const begun = await postTurnAction(backend, { action: 'begin', ...lease, ...key }, signal)
    const iceServers = iceServersOf(begun, lease.leaseId)
    void repeatUntilEnded(keepCurrent, signal).catch(() => stop.abort())
    const seen = await runRelayCheck(iceServers, signal, onProgress)
    await keepCurrent()
    signal.throwIfAborted()
    return seen
  }

  const outcome = await check().then(
    seen => ({ seen }),
    (error: unknown) => ({ error: signal.aborted ? new Error(RELAY_CANCELLED, { cause: error }) : error }),
  )
  stop.abort()
  const answer = await postTurnAction(backend, { action: 'finish', ...lease }).catch(() => undefined)
  if ('error' in outcome) throw outcome.error
  return { ...outcome.seen, cleanup: finished.safeParse(answer).data?.cleanup ?? 'unknown' }
}

function iceServersOf(answer: unknown, leaseId: string): RTCIceServer[] {
  const lease = turnLease.safeParse(answer).data
  const left = (lease?.expiresAt ?? 0) - Date.now()
  if (lease?.leaseId !== leaseId || left <= CHECK_WITHIN_MS || left > MAX_LEASE_MS) throw new Error(RELAY_FAILED)
  return lease.iceServers
}

async function repeatUntilEnded(work: () => Promise<unknown>, signal: AbortSignal): Promise<void> {
  while (true) {
    await waitForRetry(HEARTBEAT_MS, signal)
    if (signal.aborted) return
    await work()
  }
}
