import { testContract } from '../testing/test-contract.ts'
import { card } from './contract.ts'

const one = { projectId: 'p', id: 'c' }
const made = { projectId: 'p', title: ` ${'t'.repeat(200)} ` }
const github = (repo: string) => ({ projectId: 'p', github: { enabled: true, repo } })

testContract(card, {
  create: {
    takes: [
      { ...made, body: 'b'.repeat(20_000), intent: 'i'.repeat(2000), dueAt: '2026-12-15', tags: ['t'.repeat(60)] },
    ],
    refuses: [
      { projectId: 'p', title: 't'.repeat(201) },
      { ...made, body: 'b'.repeat(20_001) },
      { ...made, intent: 'i'.repeat(2001) },
      { ...made, dueAt: 'tomorrow' },
      { ...made, tags: ['t'.repeat(61)] },
    ],
  },
  setOwner: { takes: [one], refuses: [{ ...one, owner: { kind: 'thread', id: 't' } }] },
  setDueDate: { takes: [one, { ...one, dueAt: '2026-12-15T09:00:00Z' }], refuses: [{ ...one, dueAt: '2026-02-30' }] },
  place: { refuses: [{ ...one, order: Infinity }] },
  comment: {
    refuses: [
      { ...one, text: ' ' },
      { ...one, text: 't'.repeat(5001) },
    ],
  },
  configureSync: {
    takes: [github('tidepool/app.web'), { projectId: 'p', github: null, linear: null }],
    refuses: ['app', '../app', 'tidepool/..'].map(github),
  },
  importExternal: { refuses: [{ projectId: 'p', provider: 'github', limit: 201 }] },
})
