import { createListeners } from '#src/lib/listeners.ts'
import { waitForRetry } from './retry.ts'

/** While streams get no answer, one of those who wait asks for all, and so often. */
const TURN_MS = 3_000

const waiting = createListeners()
let isLost = false
let foundAt = 0
let nextTurn = 0

/** Tells everybody who lost the connection that it may be back. */
export function tryAgain(): void {
  nextTurn = 0
  waiting.tell()
}

export const onTryAgain = waiting.add

// The main process has no window, and hears it from its pages.
if (typeof window !== 'undefined') for (const event of ['online', 'focus']) window.addEventListener(event, tryAgain)

/** A stream got no answer, so others won't get one either. */
export function loseConnection(): void {
  isLost = true
}

export const isConnectionLost = (): boolean => isLost

/** Somebody who had waited got an answer, so others will too. */
export function findConnection(): void {
  if (!isLost) return
  isLost = false
  foundAt = Date.now()
  asking.tell()
  tryAgain()
}

/** When a lost connection was last there again. */
export const connectionFoundAt = (): number => past(foundAt)

/** A time ahead of the clock was before the clock was set back: long ago. */
const past = (time: number) => (time > Date.now() ? 0 : time)

const asking = createListeners()

/** Hear that what was asked before may never be answered: its connection was lost, or is in doubt. */
export const onAnswersLost = asking.add

const polling = createListeners()
let doubtedAt = 0

/**
 * Has every stream asked anew: after a sleep, say, its connection may be dead without anybody having been told.
 * `askedAt` is when a request was sent that nobody answered: it tells nothing new if the connection was in doubt, or
 * back, since then.
 */
export function doubtConnections(askedAt = Infinity): void {
  if (askedAt <= Math.max(past(doubtedAt), past(foundAt))) return
  doubtedAt = Date.now()
  polling.tell()
  asking.tell()
  tryAgain()
}

export const onDoubt = polling.add

/**
 * Waits until there is hope for an answer: after a pause, and when it is this one's turn to ask; but not any longer than
 * until the connection may be back. Tells whether it may be. `askedAt` is when the lost request was sent.
 */
export async function waitForConnection(ms: number, askedAt: number, signal: AbortSignal): Promise<boolean> {
  if (past(foundAt) > askedAt) return true // the others have been told while this request was still failing
  const woken = new AbortController()
  const stop = onTryAgain(() => woken.abort())
  const ended = AbortSignal.any([signal, woken.signal])
  await waitForRetry(ms, ended)
  while (isLost && !ended.aborted && performance.now() < nextTurn) {
    await waitForRetry(nextTurn - performance.now(), ended)
  }
  if (isLost && !ended.aborted) nextTurn = performance.now() + TURN_MS
  stop()
  return woken.signal.aborted
}
