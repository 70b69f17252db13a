import { testContract } from '../testing/test-contract.ts'
import { pullRequest } from './contract.ts'

const read = (failedChecks: string[]) => ({
  id: 'pr',
  reading: {
    state: 'open',
    headSha: 'c',
    checks: 'failed',
    title: 't',
    readAt: '2026-11-27T16:00:00.000Z',
    failedChecks,
  },
})

testContract(pullRequest, {
  open: {
    takes: [{ title: ` ${'t'.repeat(256)} `, body: 'b'.repeat(20_000) }],
    refuses: [{ title: 't'.repeat(257) }, { title: 't', body: 'b'.repeat(20_001) }],
  },
  observe: {
    takes: [read(Array(20).fill('n'.repeat(200)))],
    refuses: [read(Array(21).fill('n')), read(['n'.repeat(201)])],
  },
})
