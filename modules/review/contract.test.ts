import { testContract } from '../testing/test-contract.ts'
import { review } from './contract.ts'

const report = (count: number, finding = {}) => ({
  pullRequestId: 'pr',
  headSha: 'c',
  findings: Array(count).fill({ size: 'small', text: 't'.repeat(2000), ...finding }),
})

testContract(review, {
  report: {
    takes: [report(50, { suggestionCode: 's'.repeat(4000) })],
    refuses: [report(51), report(1, { text: 't'.repeat(2001) }), report(1, { startLine: 0 })],
  },
})
