import { expect, test } from 'vitest'
import { thingsOfWrite } from './write-things.ts'

test.each([
  { write: 'an edit', keys: ['card.Card/c1'], input: { projectId: 'p1', id: 'c1', title: 'T' }, things: ['c1', 'c1'] },
  { write: 'a new row', keys: ['card.Card/new'], input: { projectId: 'p1', title: 'T' }, things: ['new', 'p1'] },
  { write: 'what several records share', keys: [], input: { serverId: 's1', ids: ['a', 'b'] }, things: ['a', 'b'] },
  { write: 'a message', keys: [], input: { placeId: 'channel:c1', text: 'Hi' }, things: ['channel:c1'] },
  { write: 'a person’s own status', keys: [], input: { status: 'away', serverId: null }, things: [''] },
  { write: 'a call without input', keys: [], input: undefined, things: [''] },
])('$write touches $things', ({ keys, input, things }) => {
  expect(thingsOfWrite({ keys, metadata: { input } })).toEqual(things)
})
