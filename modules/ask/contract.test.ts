import { testContract } from '../testing/test-contract.ts'
import { ask } from './contract.ts'

const asked = (options: readonly object[], fields = {}) => ({
  askedBy: { kind: 'thread', id: 't' },
  placeId: 'p',
  request: 'Merge?',
  options: options.map((option, index) => ({ value: `${index}`, label: 'Yes', ...option })),
  ...fields,
})
const recommended = [{ recommended: true }, { recommended: true }]

testContract(ask, {
  ask: {
    takes: [asked(Array(8).fill({})), asked(recommended, { setup: true })],
    refuses: [
      asked([]),
      asked(Array(9).fill({})),
      asked(recommended),
      asked([{ value: 'same' }, { value: 'same' }]),
      asked([{ label: 'l'.repeat(61) }]),
      asked([{}], { request: 'r'.repeat(301) }),
    ],
  },
  answer: { takes: [{ id: 'a' }], refuses: [{ id: 'a', values: Array(9).fill('v') }] },
  listForPlace: { takes: [{ placeId: 'p', limit: 200 }], refuses: [{ placeId: 'p', limit: 201 }] },
})
