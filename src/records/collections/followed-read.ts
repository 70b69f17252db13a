import type { Stop } from '#src/lib/listeners.ts'
import type { EventTopic } from '../event-topics.ts'
import { errorCode } from '../record-errors.ts'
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
  /** Whether a refused read will be tried again later. */
  readonly retryLater: () => boolean
  readonly stop: Stop
}

/** Keeps the answer of a read current: by the events of its topics, and by reading again after a lost connection. */
export function followRead({ topics, watch, receive, run, retryRefused, onRefused, log }: Options): FollowedRead {
  let stopped = false
  let tries = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const runAgain = () => void run().catch(log)

  const watchTopics = () => {
    const reported = new Set<string>()
    const refused = (topic: string, error: Error) => {
      if (retryLater() || reported.has(topic)) return
      reported.add(topic)
      onRefused(topic, error)
    }
    const entries = topics.map(({ event, topic }) => ({
      topic,
      handle: (item: unknown) => receive(event, item),
      refused: (error: Error) => refused(topic, error),
    }))
    return watch(entries, runAgain)
  }

  const retryLater = () => {
    if (stopped || !retryRefused) return false
    if (timer !== undefined) return true
    if (tries === retryRefused.tries) return false
    timer = setTimeout(() => void retry(), retryRefused.delayMs * 2 ** tries++)
    return true
  }

  const retry = async () => {
    timer = undefined
    stopWatching()
    stopWatching = watchTopics()
    await stopWatching.ready
    if (stopped || timer !== undefined) return
    try {
      await run()
    } catch (error) {
      if (errorCode(error) !== 'FORBIDDEN' || !retryLater()) log(error)
    }
  }

  let stopWatching = watchTopics()
  window.addEventListener('online', runAgain)

  return {
    retryLater,
    stop() {
      stopped = true
      clearTimeout(timer)
      stopWatching()
      window.removeEventListener('online', runAgain)
    },
  }
}
