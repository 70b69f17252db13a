import type { Stop } from './live-transport.ts'
import { waitForRetry } from './retry.ts'

const listeners = new Set<() => void>()

/** Tells everybody who lost the connection that it may be back. */
export function tryAgain(): void {
  for (const listener of new Set(listeners)) listener()
}

export function onTryAgain(listener: () => void): Stop {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Waits like `waitForRetry`, but not any longer than until the connection may be back. Tells whether it may be. */
export async function waitForConnection(ms: number, signal: AbortSignal): Promise<boolean> {
  const woken = new AbortController()
  const stop = onTryAgain(() => woken.abort())
  await waitForRetry(ms, AbortSignal.any([signal, woken.signal]))
  stop()
  return woken.signal.aborted
}
