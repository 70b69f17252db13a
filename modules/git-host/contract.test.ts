import { testContract } from '../testing/test-contract.ts'
import { gitHost } from './contract.ts'

const on = (host: string, name: string) => ({ placeId: 'p', repository: { host, name } })

testContract(gitHost, {
  defaultBranch: {
    takes: [on('github', 'acme/.github'), on('artifacts', 'project-p1')],
    refuses: [on('github', 'acme'), on('github', 'acme/..'), on('github', './app'), on('artifacts', '..')],
  },
  repositories: {
    takes: [{ placeId: 'p', via: 's', page: 1000 }],
    refuses: [
      { placeId: 'p', via: 's', page: 0 },
      { placeId: 'p', via: 's', page: 1001 },
    ],
  },
})
