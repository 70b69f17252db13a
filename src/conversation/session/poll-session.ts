import { INITIAL_RETRY_MS } from '#live/retry.ts'
import { findConnection, waitForConnection } from '#live/try-again.ts'
import type { Listeners } from '#src/lib/listeners.ts'
import type { PolledPort } from './session-port.ts'

const MAX_DELAY_MS = 10_000

type Polling = {
  readonly follow: PolledPort['follow']
  /** How many lines are known already. */
  readonly from: number
  readonly onLine: (line: string) => void
  /** Hears of each poll that was read to its end. */
  readonly onRead?: () => void
  readonly signal: AbortSignal
  /** Tells that there may be news. */
  readonly waker: Listeners
}

/** Asks for new lines again and again: every second while there are some, and less and less often while not. */
export async function pollSession({ follow, from, onLine, onRead, signal, waker }: Polling): Promise<void> {
  let woken = new AbortController()
  const stop = waker.add(() => woken.abort())
  let hasFailed = false
  let next = from
  let delay = INITIAL_RETRY_MS
  while (!signal.aborted) {
    woken = new AbortController()
    const askedAt = Date.now()
    try {
      for await (const line of linesOf(await follow(next, signal))) {
        if (signal.aborted) break
        if (!line.trim()) continue
        onLine(line)
        next++
        delay = INITIAL_RETRY_MS
      }
      onRead?.()
      if (hasFailed) findConnection()
      hasFailed = false
    } catch {
      hasFailed = true // the next poll asks for the same lines
    }
    const isBack = await waitForConnection(delay, askedAt, AbortSignal.any([signal, woken.signal]))
    delay = isBack || woken.signal.aborted ? INITIAL_RETRY_MS : Math.min(delay * 2, MAX_DELAY_MS)
  }
  stop()
}

/** What stands behind the last line feed was cut off: it comes again. */
async function* linesOf(body: ReadableStream<Uint8Array> | null) {
  const decoder = new TextDecoder()
  let rest = ''
  for await (const chunk of body ?? []) {
    const lines = (rest + decoder.decode(chunk, { stream: true })).split('\n')
    rest = lines.pop() ?? ''
    yield* lines
  }
}
