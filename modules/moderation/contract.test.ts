import { testContract } from '../testing/test-contract.ts'
import { moderation } from './contract.ts'

const person = { serverId: 's-1', targetUser: 'a-2', reason: 'self_harm' }
const snapshot = { text: '', authorId: 'a-2', authorName: 'Bo', at: '2026-11-27T12:05:00.000Z', files: ['a.png'] }
const message = { targetUser: 'a-2', channelId: 'c-1', messageId: 'm-1', reason: 'other', snapshot }
const ban = { userId: 'a-2', reason: 'r'.repeat(1000) }

testContract(moderation, {
  reportMessage: { takes: [message], refuses: [{ ...message, snapshot: { ...snapshot, authorName: '' } }] },
  reportPerson: {
    takes: [{ ...person, note: ` ${'n'.repeat(1000)} ` }],
    refuses: [
      { ...person, reason: 'rude' },
      { ...person, note: 'n'.repeat(1001) },
    ],
  },
  listReports: { takes: [{ serverId: 's-1', limit: 200 }], refuses: [{ serverId: 's-1', limit: 201 }] },
  banAccount: {
    takes: [ban, { ...ban, emailHashes: Array(20).fill('h') }],
    refuses: [
      { ...ban, emailHashes: Array(21).fill('h') },
      { ...ban, emailHashes: [''] },
      { ...ban, reason: ' ' },
    ],
  },
  logOperatorAction: { refuses: [{ action: 'a'.repeat(101), target: 's-1', reason: 'r' }] },
})
