import { testContract } from '../testing/test-contract.ts'
import { botChat } from './contract.ts'

const started = (others: number, place = 'channel:c') => ({
  others: Array(others).fill('b'),
  why: 'w'.repeat(2000),
  origin: { kind: 'message', place, messageId: 'm', by: 'a' },
})

testContract(botChat, {
  start: { takes: [started(0), started(20, 'dm:d')], refuses: [started(21), started(1, 'server:s')] },
  say: {
    refuses: [
      { id: 'c', text: '' },
      { id: 'c', text: 't'.repeat(20_001) },
    ],
  },
  messages: {
    refuses: [
      { id: 'c', limit: 201 },
      { id: 'c', before: 0 },
    ],
  },
})
