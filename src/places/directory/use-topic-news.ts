import { useEffect, useEffectEvent } from 'react'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { itemIsEvent, payloadOf } from '#src/records/event-topics.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'

/** Hears of events that concern a list which no topic of its own tells about. */
export function useTopicNews(
  topics: readonly string[],
  events: readonly string[],
  onNews: (payload: unknown) => void,
): void {
  const { transport } = useModulesConnection()
  const hear = useEffectEvent((item: unknown) => {
    if (events.some(event => itemIsEvent(item, event))) onNews(payloadOf(item))
  })
  const wanted = JSON.stringify(topics)
  useEffect(() => {
    const watches = (JSON.parse(wanted) as string[]).map(topic => ({
      topic,
      handle: (item: unknown) => hear(item),
      refused: () => {}, // whoever may not hear has left the place
    }))
    return topicMultiplexer(transport)(watches, () => {})
  }, [transport, wanted])
}
