import { streamScopeForTopic } from '#live/stream-scope.ts'
import type { EventTopic } from '../event-topics.ts'

const SHARED_STREAM = /^\/streams\/(?:user|server|project)\//

/**
 * Of the topics that carry an event, those whose stream carries much else. Each stream holds a request open, so one for
 * a single row has to be worth it.
 */
export function sharedTopics(topics: readonly EventTopic[]): readonly EventTopic[] {
  const shared = topics.filter(({ topic }) => SHARED_STREAM.test(streamScopeForTopic(topic) ?? ''))
  const carried = new Set(shared.map(({ event }) => event))
  return [...shared, ...topics.filter(({ event }) => !carried.has(event))]
}
