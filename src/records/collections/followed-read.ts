import { decorrelatedJitter, INITIAL_RETRY_MS } from '#live/retry.ts'
import { waitForConnection } from '#live/try-again.ts'
import type { Stop } from '#src/lib/listeners.ts'
import type { EventTopic } from '../event-topics.ts'
import { errorCode, isTransient } from '../record-errors.ts'
import type { RecordsOptions } from '../records-options.ts'
import type { Watch } from '../topic-multiplexer.ts'

type Options = {
  readonly topics: readonly EventTopic[]
  readonly watch: Watch
  readonly receive: (event: string, item: unknown) => void
  readonly run: () => Promise<void>
  readonly retryRefused: RecordsOptions['retryRefused']
  readonly onRefused: (topic: string, error: Error) => void
  readonly log: (error: unknown) => void
}

export type FollowedRead = {
  /** Whether a run that failed like this will be tried again. */
  readonly retryLater: (error: unknown) => boolean
  readonly stop: Stop
}

/** Keeps the answer of a read current: by the events of its topics, and by reading again after a lost connection. */
export function followRead({ topics, watch, receive, run, retryRefused, onRefused, log }: Options): FollowedRead {
  const ended = new AbortController()
  const { signal } = ended
  let refusals = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  /** The last run got no answer that helps. */
  let isOwed = false

  const runAgain = async () => {
    try {
      await run()
      isOwed = false
    } catch (error) {
      if (!retryLater(error)) log(error)
    }
  }

  const retryLater = (error: unknown) => {
    if (!isTransient(error)) isOwed = false
    else if (!isOwed) void keepTrying()
    return isOwed || (errorCode(error) === 'FORBIDDEN' && retryRefusal())
  }

  /** Until the backend has answered; at once when it may be back. */
  const keepTrying = async () => {
    isOwed = true
    let delay = INITIAL_RETRY_MS
    while (isOwed) {
      delay = decorrelatedJitter(delay)
      await waitForConnection(delay, signal)
      if (signal.aborted) return
      if (isOwed) await runAgain()
    }
  }

  const watchTopics = () => {
    const reported = new Set<string>()
    const refused = (topic: string, error: Error) => {
      if (retryRefusal() || reported.has(topic)) return
      reported.add(topic)
      onRefused(topic, error)
    }
    const entries = topics.map(({ event, topic }) => ({
      topic,
      handle: (item: unknown) => receive(event, item),
      refused: (error: Error) => refused(topic, error),
    }))
    return watch(entries, () => void runAgain())
  }

  const retryRefusal = () => {
    if (signal.aborted || !retryRefused) return false
    if (timer !== undefined) return true
    if (refusals === retryRefused.tries) return false
    timer = setTimeout(() => void retry(), retryRefused.delayMs * 2 ** refusals++)
    return true
  }

  const retry = async () => {
    timer = undefined
    stopWatching()
    stopWatching = watchTopics()
    await stopWatching.ready
    if (!signal.aborted && timer === undefined) await runAgain()
  }

  let stopWatching = watchTopics()
  window.addEventListener('online', () => void runAgain(), { signal })

  return {
    retryLater,
    stop() {
      ended.abort()
      clearTimeout(timer)
      stopWatching()
    },
  }
}
