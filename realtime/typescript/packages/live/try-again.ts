import { createListeners } from '#src/lib/listeners.ts'
import { waitForRetry } from './retry.ts'

const waiting = createListeners()

/** Tells everybody who lost the connection that it may be back. */
export const tryAgain = (): void => waiting.tell()

export const onTryAgain = waiting.add

const polling = createListeners()

/** Has every stream asked anew: after a sleep, say, its connection may be dead without anybody having been told. */
export function doubtConnections(): void {
  polling.tell()
  tryAgain()
}

export const onDoubt = polling.add

/** Waits like `waitForRetry`, but not any longer than until the connection may be back. Tells whether it may be. */
export async function waitForConnection(ms: number, signal: AbortSignal): Promise<boolean> {
  const woken = new AbortController()
  const stop = onTryAgain(() => woken.abort())
  await waitForRetry(ms, AbortSignal.any([signal, woken.signal]))
  stop()
  return woken.signal.aborted
}
