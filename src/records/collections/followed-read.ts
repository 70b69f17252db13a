import type { Stop } from '#src/lib/listeners.ts'
import type { EventTopic } from '../event-topics.ts'
import { errorCode } from '../record-errors.ts'
import type { RecordsOptions } from '../records-options.ts'
import { readsInTurn } from '../reads-in-turn.ts'
import { repeatedRead } from '../repeated-read.ts'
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

  const reads = readsInTurn(async () => {
    repeats.asked()
    const failure = await run().then(
      () => undefined,
      (error: unknown) => ({ error }),
    )
    return () => {
      if (!failure) repeats.answered()
      else if (!retryLater(failure.error)) log(failure.error)
    }
  })
  const repeats = repeatedRead(() => void reads.read())

  const retryLater = (error: unknown) =>
    !signal.aborted && (repeats.tryLater(error) || (errorCode(error) === 'FORBIDDEN' && retryRefusal()))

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
    return watch(entries, since => void reads.readAnew(since))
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
    if (!signal.aborted && timer === undefined) await reads.read()
  }

  let stopWatching = watchTopics()

  return {
    retryLater,
    stop() {
      ended.abort()
      repeats.stop()
      reads.drop()
      clearTimeout(timer)
      stopWatching()
    },
  }
}
