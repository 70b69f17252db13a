import { testContract } from '../testing/test-contract.ts'
import { output } from './contract.ts'

const link = { projectId: 'p', kind: 'link', title: ` ${'t'.repeat(200)} `, url: 'https://example.com' }
const one = { projectId: 'p', id: 'o' }

testContract(output, {
  attach: {
    takes: [link],
    refuses: [
      { ...link, title: 't'.repeat(201) },
      { ...link, url: 'example' },
      { ...link, summary: 's'.repeat(241) },
    ],
  },
  restore: { takes: [{ ...one, version: 1 }], refuses: [{ ...one, version: 0 }] },
})
