import { testContract } from '../testing/test-contract.ts'
import { inbox } from './contract.ts'

const opening = { userId: 'a', key: 'k'.repeat(200), kind: 'card', title: 't'.repeat(300), placeId: 'p', thingId: 'c' }
const at = '2026-11-27T12:05:00.000Z'

testContract(inbox, {
  open: {
    takes: [{ ...opening, at }],
    refuses: [
      { ...opening, at: 'today' },
      { ...opening, at, key: 'k'.repeat(201) },
      { ...opening, at, kind: 'message' },
      { ...opening, at, title: 't'.repeat(301) },
    ],
  },
  mine: { takes: [{ state: 'cleared', limit: 100 }], refuses: [{ limit: 101 }, { state: 'gone' }] },
})
