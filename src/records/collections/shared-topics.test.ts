import { expect, test } from 'vitest'
import { sharedTopics } from './shared-topics.ts'

const on = (event: string, topic: string) => ({ event, topic })

test.each([
  {
    what: 'a question of a project comes with the project',
    topics: [on('asked', 'asks:a1'), on('asked', 'places:p1:asks')],
    followed: [on('asked', 'places:p1:asks')],
  },
  {
    what: 'a direct chat has no stream for its questions',
    topics: [on('asked', 'asks:a1'), on('asked', 'places:dm:d1:asks')],
    followed: [on('asked', 'asks:a1'), on('asked', 'places:dm:d1:asks')],
  },
  {
    what: 'an event that comes only by itself keeps its topic',
    topics: [on('renamed', 'projects:p1:threads'), on('noted', 'threads:t1')],
    followed: [on('renamed', 'projects:p1:threads'), on('noted', 'threads:t1')],
  },
])('$what', ({ topics, followed }) => expect(sharedTopics(topics)).toEqual(followed))
