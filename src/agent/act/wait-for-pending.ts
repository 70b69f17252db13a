import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { isConnectionLost } from '#live/try-again.ts'
import type { StepRun } from './step-run.ts'

/** A component whose action may still run; with a key, one of several things that it can do. */
export type Working = { readonly instance: ComponentInstance; readonly key?: string }
type Progress = { readonly isPending: boolean; readonly error: unknown }

const MAX_MS = 15_000
const CHECK_MS = 50

/** Waits for what the step has begun, and for the person where that asks them first; whether something goes on still. */
export async function waitForWork(
  { page, consequences }: StepRun,
  working: readonly Working[],
  isBusy = () => false,
): Promise<boolean> {
  const isPending = () => working.some(one => progressOf(one).isPending) || isBusy()
  for (;;) {
    const isStillRunning = await waitForPending(isPending, page.call.signal)
    // Without a connection much is kept and sent later.
    await waitForPending(() => consequences.areUnderWay() && !isConnectionLost(), page.call.signal, Infinity)
    if (!(await consequences.wereAsked())) return isStillRunning || consequences.areUnderWay()
  }
}

/** Waits until nothing is pending any more, but not for ever; gives what still is. */
async function waitForPending(isPending: () => boolean, signal?: AbortSignal, maxMs = MAX_MS): Promise<boolean> {
  const end = performance.now() + maxMs
  while (isPending() && performance.now() < end && !signal?.aborted) {
    await new Promise(resolve => setTimeout(resolve, CHECK_MS))
  }
  return isPending()
}

type State = {
  readonly pending?: unknown
  readonly error?: unknown
  readonly errors?: unknown
  readonly buttons?: { readonly [key: string]: { readonly pending: boolean; readonly error: unknown } }
}

/** How far an action has got: components with several tell it for each by its key. */
export function progressOf({ instance, key }: Working): Progress {
  const { pending, error, errors, buttons }: State = instance.get()
  if (key === undefined) return { isPending: pending === true, error }
  const button = buttons?.[key]
  if (button) return { isPending: button.pending, error: button.error }
  const isPending = pending === true || pending === key || (Array.isArray(pending) && pending.includes(key))
  if (isKeyed(error)) return { isPending, error: error.key === key ? error.reason : undefined }
  const ofKey = typeof errors === 'object' && errors !== null ? valueAt(errors, key) : undefined
  return { isPending, error: ofKey ?? error }
}

const isKeyed = (error: unknown): error is { readonly key: string; readonly reason: unknown } =>
  typeof error === 'object' && error !== null && 'key' in error && 'reason' in error
