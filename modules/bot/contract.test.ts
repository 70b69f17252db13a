import { testContract } from '../testing/test-contract.ts'
import { bot } from './contract.ts'

const named = (name: string) => ({ name, job: 'j'.repeat(4000) })
const routine = (time: string) => ({ id: 'b', routines: [{ text: 'Sum up', time, timeZone: 'UTC' }] })
const invite = (length: number) => ({ code: 'c', emails: Array(length).fill('bo@example.com') })

testContract(bot, {
  create: {
    takes: [' Scout ', 'Разведчик', '斥候', '7-up_', 'n'.repeat(20)].map(named),
    refuses: [...['', 'two words', '-scout', '_scout', 'n'.repeat(21)].map(named), { name: 'Scout', job: ' ' }],
  },
  update: {
    takes: [{ id: 'b', personality: '', routing: { preset: 'custom', models: Array(20).fill('m') } }],
    refuses: [
      { id: 'b', routing: { preset: 'custom', models: Array(21).fill('m') } },
      { id: 'b', routing: { preset: 'fast', instructions: 'i'.repeat(2001) } },
      { id: 'b', face: 'f'.repeat(41) },
    ],
  },
  shareTemplate: { takes: [routine('23:59')], refuses: [routine('24:00'), routine('7:30')] },
  getTemplate: { takes: [{ code: 'c'.repeat(64) }], refuses: [{ code: 'c'.repeat(65) }, { code: 'a b' }] },
  reserveInvites: { takes: [invite(5)], refuses: [invite(0), invite(6), { code: 'c', emails: ['bo'] }] },
  listInPlace: {
    refuses: [
      { placeId: 'p', limit: 0 },
      { placeId: 'p', limit: 101 },
    ],
  },
})
