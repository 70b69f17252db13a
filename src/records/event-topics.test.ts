import { expect, test } from 'vitest'
import { z } from '#core/zod.ts'
import { defineContract } from '#core/contract.ts'
import { itemIsEvent, payloadOf, topicsFor } from './event-topics.ts'

const contract = defineContract({
  name: 'channel',
  description: 'Channels.',
  data: {},
  commands: {},
  events: {
    sent: {
      description: 'Something was sent.',
      topic: ['servers:{serverId}:channels', 'places:{placeId}'],
      payload: z.object({ serverId: z.string(), placeId: z.string() }),
    },
  },
})

test('an event is followed on the topics that the input fills', () => {
  const topics = topicsFor(contract, ['unknown', 'sent'], { serverId: 's1', placeId: undefined })
  expect(topics).toEqual([{ event: 'sent', topic: 'servers:s1:channels' }])
  expect(topicsFor(contract, ['sent'], undefined)).toEqual([])
})

test.each([
  [{ event: 'sent', payload: 1 }, true, 1],
  [{ event: 'removed', payload: 1 }, false, 1],
  [{ name: 'removed' }, false, { name: 'removed' }],
  [{ payload: null }, true, null],
  ['text', true, 'text'],
])('%j', (item, isSent, payload) => {
  expect([itemIsEvent(item, 'sent'), payloadOf(item)]).toEqual([isSent, payload])
})
