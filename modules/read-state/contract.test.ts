import { testContract } from '../testing/test-contract.ts'
import { readState } from './contract.ts'

const said = { placeId: 'dm:d-1', messageId: 'm-1', at: '2026-11-27T12:05:00Z', authorId: 'a-1', authorName: '' }

testContract(readState, {
  markRead: { refuses: [{ placeId: 'server:s-1' }, { placeId: 'dm:d-1', through: 'now' }] },
  recordMessage: {
    takes: [{ ...said, text: 't'.repeat(400) }],
    refuses: [{ ...said, text: 't'.repeat(401) }],
  },
  mine: { takes: [{}, { limit: 100 }], refuses: [{ limit: 101 }, { limit: 0 }, { cursor: '' }] },
  setLevel: { refuses: [{ placeId: 'dm:d-1', level: 'some' }] },
})
