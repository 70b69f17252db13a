import { testContract } from '../testing/test-contract.ts'
import { channel } from './contract.ts'

const id = 'c-1'
const made = { serverId: 's-1', name: ` ${'n'.repeat(100)} `, kind: 'forum' }
const tags = (length: number) => Array.from({ length }, (_, index) => `tag ${index}`)

testContract(channel, {
  create: {
    takes: [{ ...made, slowModeSeconds: 21_600, tags: tags(20), key: 'k'.repeat(100), mark: '' }],
    refuses: [
      { ...made, name: 'n'.repeat(101) },
      { ...made, kind: 'thread' },
      { ...made, slowModeSeconds: 21_601 },
      { ...made, tags: tags(21) },
      { ...made, tags: ['t'.repeat(61)] },
      { ...made, key: 'k'.repeat(101) },
    ],
  },
  setTopic: {
    takes: [
      { id, topic: '' },
      { id, topic: 't'.repeat(1000) },
    ],
    refuses: [{ id, topic: 't'.repeat(1001) }],
  },
  configure: {
    takes: [{ id, slowModeSeconds: null, mark: null, tags: null }],
    refuses: [
      { id, private: null },
      { id, slowModeSeconds: 1.5 },
      { id, mark: 'm'.repeat(101) },
    ],
  },
  move: { takes: [{ id, category: null, after: null }], refuses: [{ id, category: 'c'.repeat(101) }] },
  updateThread: { takes: [{ id, count: 0, tags: null }], refuses: [{ id, count: -1 }] },
})
