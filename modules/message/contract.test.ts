import { testContract } from '../testing/test-contract.ts'
import { message } from './contract.ts'

const placeId = 'channel:c-1'
const file = { key: 'k', name: '' }
const gif = { provider: 'klipy', id: 'g-1', width: 1, height: 1, title: 't'.repeat(300) }
const answers = (length: number) => Array.from({ length }, () => ' yes ')

testContract(message, {
  send: {
    takes: [
      { placeId: 'dm:d:1', text: 'x'.repeat(20_000), clientKey: 'k'.repeat(64), attachments: Array(10).fill(file) },
      { placeId, text: '', gif, poll: { answers: answers(10) } },
    ],
    refuses: [
      { placeId: 'server:s-1', text: '' },
      { placeId: 'channel:', text: '' },
      { placeId, text: 'x'.repeat(20_001) },
      { placeId, text: '', clientKey: 'k'.repeat(65) },
      { placeId, text: '', attachments: Array(11).fill(file) },
      { placeId, text: '', attachments: [{ ...file, width: 0 }] },
      { placeId, text: '', gif: { ...gif, title: 't'.repeat(301) } },
      { placeId, text: '', poll: { answers: answers(1) } },
      { placeId, text: '', poll: { answers: answers(11) } },
      { placeId, text: '', poll: { answers: ['yes', ' '] } },
    ],
  },
  react: { takes: [{ id: 'm-1', emoji: 'e'.repeat(64) }], refuses: [{ id: 'm-1', emoji: 'e'.repeat(65) }] },
  vote: { refuses: [{ id: 'm-1', answerIndex: -1 }] },
  setEmbeds: { refuses: [{ id: 'm-1', embeds: Array(6).fill({ url: 'u' }) }] },
  unfurl: { takes: [{ id: 'm-1', urls: Array(3).fill('u') }], refuses: [{ id: 'm-1', urls: Array(4).fill('u') }] },
  list: {
    takes: [{ placeId, limit: 200 }],
    refuses: [
      { placeId, limit: 201 },
      { placeId, before: '' },
    ],
  },
})
