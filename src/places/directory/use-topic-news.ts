import { useEffect, useEffectEvent } from 'react'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { itemIsEvent, payloadOf } from '#src/records/event-topics.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'

/**
 * Hears of events that concern a list which no topic of its own tells about. A stream that is followed for the first
 * time begins with old ones, which aren't `live`.
 */
export function useTopicNews(
  topics: readonly string[],
  events: readonly string[],
  onNews: (payload: unknown, live: boolean) => void,
): void {
  const { transport } = useModulesConnection()
  const hear = useEffectEvent((item: unknown, live: boolean) => {
    if (events.some(event => itemIsEvent(item, event))) onNews(payloadOf(item), live)
  })
  const wanted = JSON.stringify(topics)
  useEffect(() => {
    let live = false
    const watches = (JSON.parse(wanted) as string[]).map(topic => ({
      topic,
      handle: (item: unknown) => hear(item, live),
      refused: () => {}, // whoever may not hear has left the place
    }))
    const stop = topicMultiplexer(transport)(watches, () => {})
    void stop.ready.then(() => (live = true))
    return stop
  }, [transport, wanted])
}
