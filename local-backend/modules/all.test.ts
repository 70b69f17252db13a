import { expect, test } from 'vitest'
import { topicsOf } from '#core/topics.ts'
import { streamScopeForTopic } from '#live/stream-scope.ts'
import { modules } from './all.ts'

/** Which stream carries each topic. One that says "none" reaches nobody. */
const STREAMS = {
  'accounts:{id}': 'user',
  'accounts:{userId}': 'user',
  'direct-chats:{id}': 'entity',
  'members:{memberId}:directChats': 'user',
  'members:{userId}:reads': 'user',
  'places:{placeId}:messages': 'entity',
  'places:{placeId}:pins': 'entity',
  'servers:{id}': 'server',
  'servers:{serverId}': 'server',
  'servers:{serverId}:audit': 'entity',
  'servers:{serverId}:channels': 'server',
}

test('every event goes out over a stream that somebody can follow', () => {
  const topics = modules.flatMap(({ contract }) => Object.values(contract.events).flatMap(topicsOf))
  const streams = topics.map(topic => {
    const filled = topic.replace('{placeId}', 'channel:c1').replace(/\{\w+\}/g, 'x1')
    return [topic, streamScopeForTopic(filled)?.split('/')[2] ?? 'none']
  })
  expect(Object.fromEntries(streams)).toEqual(STREAMS)
})
