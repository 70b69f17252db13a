import { testContract } from '../testing/test-contract.ts'
import { connector } from './contract.ts'

const made = (fields: object) => ({ placeId: 'p', name: 'docs', url: 'https://docs.example.com/mcp', ...fields })
const task = (fields: object) => ({ id: 'c', text: 't'.repeat(32_000), ...fields })

testContract(connector, {
  create: {
    takes: [
      made({ name: 'issueTracker' }),
      made({ auth: { kind: 'apiKey' } }),
      made({ auth: { kind: 'token', secret: 'CONNECTOR_DOCS_TOKEN' }, token: 't'.repeat(4000) }),
    ],
    refuses: [
      ...['Docs', 'my-docs', 'my docs'].map(name => made({ name })),
      made({ url: 'ftp://docs.example.com' }),
      made({ auth: { kind: 'token', secret: 'DOCS_TOKEN' } }),
      made({ auth: { kind: 'apiKey', header: 'h'.repeat(65) } }),
      made({ auth: { kind: 'apiKey', header: '1-Key' } }),
      made({ token: 't'.repeat(4001) }),
    ],
  },
  delegateTask: {
    takes: [task({ timeoutMs: 100, historyLength: 100 }), task({ timeoutMs: 60_000 })],
    refuses: [task({ timeoutMs: 99 }), task({ timeoutMs: 60_001 }), task({ historyLength: 101 }), task({ text: '' })],
  },
})
