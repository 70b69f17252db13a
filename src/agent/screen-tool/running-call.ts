/** What a bot asks of the page. Its input is JSON, as the tools of agents take it. */
export type ScreenCall = {
  readonly id: string
  /** The bot's name. */
  readonly bot: string
  readonly call: 'read' | 'act' | 'suggest'
  readonly input: string
}

type Running = ScreenCall & {
  readonly signal: AbortSignal
  /** Work that screens have begun in answer to the call; each settles, and tells what it failed with. */
  readonly joined: Set<Promise<{ readonly error: unknown } | undefined>>
}

let running: Running | undefined

export const runningCall = (): Running | undefined => running
export const isActCallRunning = (): boolean => running?.call === 'act'
/** How the bot is called whose call is running. */
export const currentBot = (): string => running?.bot ?? 'A bot'

export async function whileRunning<T>(call: ScreenCall, signal: AbortSignal, work: () => Promise<T>): Promise<T> {
  running = { ...call, signal, joined: new Set() }
  try {
    return await work()
  } finally {
    running = undefined
  }
}

/**
 * Starts what a screen does in answer to a changed control. If it is joined, a bot's call that changed the control ends
 * only after that work, and fails with it.
 */
export function joinScreenCall<T>(isJoined: boolean, start: () => T): T {
  const result = start()
  if (isJoined && running?.call === 'act') {
    running.joined.add(
      Promise.resolve(result).then(
        () => undefined,
        (error: unknown) => ({ error }),
      ),
    )
  }
  return result
}

/** Waits for all joined work, also what is joined meanwhile. */
export async function waitForJoinedWork(signal: AbortSignal): Promise<void> {
  const joined = running?.joined
  if (!joined?.size) return
  const aborted = new Promise<'aborted'>(resolve => {
    signal.addEventListener('abort', () => resolve('aborted'))
  })
  // A set gives what is added during the loop as well.
  for (const next of joined) {
    const ended = signal.aborted ? 'aborted' : await Promise.race([next, aborted])
    if (ended === 'aborted') throw signal.reason
    joined.delete(next)
    if (ended) throw ended.error
  }
}
