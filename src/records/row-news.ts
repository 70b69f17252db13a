import { isRecord } from '#core/json-schema.ts'
import type { Row } from '#core/records-spec.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { type EventTopic, itemIsEvent, payloadOf } from './event-topics.ts'
import { sameJson } from './same-json.ts'
import type { Watch } from './topic-multiplexer.ts'

type RowTopic = EventTopic & { readonly row: Row }

/** Follows what the rows of a list name, as the rows come and go. */
export function followRowNews(watch: Watch, onNews: () => void) {
  const followed = new Map<string, { row: Row; readonly stop: Stop }>()

  return {
    follow(topics: readonly RowTopic[]) {
      const named = new Map(topics.map(on => [`${on.event} ${on.topic}`, on]))
      for (const [name, { stop }] of followed) {
        if (named.has(name)) continue
        stop()
        followed.delete(name)
      }
      for (const [name, { event, topic, row }] of named) {
        const known = followed.get(name)
        if (known) {
          known.row = row
          continue
        }
        const hear = (item: unknown) => {
          if (itemIsEvent(item, event) && !isKnown(followed.get(name)?.row, payloadOf(item))) onNews()
        }
        // A refused topic means that the user may no longer see the row.
        followed.set(name, { row, stop: watch([{ topic, handle: hear, refused: onNews }], () => {}) })
      }
    },
    stop() {
      for (const { stop } of followed.values()) stop()
      followed.clear()
    },
  }
}

/** A stream that is followed for the first time begins with old news. */
const isKnown = (row: Row | undefined, news: unknown): boolean =>
  isRecord(news) &&
  typeof news.updatedAt === 'string' &&
  typeof row?.updatedAt === 'string' &&
  (news.updatedAt < row.updatedAt || sameJson(news, row))
