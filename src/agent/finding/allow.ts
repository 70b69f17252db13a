import { AgentError } from './agent-error.ts'

/** A change that an agent is about to make. */
export type AllowRequest = {
  readonly ref: string
  readonly component: string
  readonly label: string | undefined
  readonly action: string
  readonly args: readonly unknown[]
  /** What a person must agree to, where one must. */
  readonly confirm?: string
}

/** Decides about a change; the signal aborts when the answer is no longer wanted. */
export type AllowCallback = (
  request: AllowRequest,
  options: { readonly signal: AbortSignal },
) => boolean | Promise<boolean>

/** Nobody answered in time, so that trying once more at once would be of no use. */
export class NoAnswerError extends AgentError {}

type Asking = { readonly timeout: number; readonly cancel: AbortSignal | undefined }

/** Asks one after the other, and gives the first who refuses. */
export async function findRefusal(
  callbacks: readonly AllowCallback[],
  request: AllowRequest,
  { timeout, cancel }: Asking,
): Promise<AllowCallback | undefined> {
  if (callbacks.length === 0) return undefined
  const asking = new AbortController()
  const { signal } = asking
  const end = (error: Error) => asking.abort(error)
  const timer = setTimeout(() => end(noAnswer(request, timeout)), timeout)
  const onCancel = () => end(cancelled(request))
  cancel?.addEventListener('abort', onCancel)
  if (cancel?.aborted) onCancel()
  const ended = new Promise<never>((_, fail) => {
    if (signal.aborted) fail(signal.reason as Error)
    signal.addEventListener('abort', () => fail(signal.reason as Error))
  })
  const ask = async () => {
    for (const allow of callbacks) if (!signal.aborted && !(await allow(request, { signal }))) return allow
    return undefined
  }
  try {
    return await Promise.race([ended, ask()])
  } finally {
    clearTimeout(timer)
    cancel?.removeEventListener('abort', onCancel)
  }
}

export const cancelled = ({ action, ref }: Pick<AllowRequest, 'action' | 'ref'>) =>
  new AgentError(`${action} on ${ref} was cancelled.`)

function noAnswer({ action, ref }: AllowRequest, timeout: number) {
  const time = timeout < 1000 ? `${timeout} ms` : `${Math.round(timeout / 1000)} seconds`
  return new NoAnswerError(
    `No answer to ${action} on ${ref} in ${time}, so it didn't run. The page asks before an agent's step and nobody ` +
      `answered: tell the person what you could and couldn't do before trying again.`,
  )
}
