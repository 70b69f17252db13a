import { testContract } from '../testing/test-contract.ts'
import { computer } from './contract.ts'

const folder = '/code'

testContract(computer, {
  connect: {
    takes: [{ deviceId: 'd'.repeat(200), name: ` ${'n'.repeat(200)} ` }],
    refuses: [
      { deviceId: 'd'.repeat(201), name: 'n' },
      { deviceId: 'd', name: 'n'.repeat(201) },
      { deviceId: 'd', name: ' ' },
    ],
  },
  allow: { takes: [{ folder: `/${'f'.repeat(999)}` }], refuses: [{ folder: `/${'f'.repeat(1000)}` }, { folder: ' ' }] },
  ask: {
    takes: [{ kind: 'write', folder, path: 'a.txt', content: '' }],
    refuses: [
      { kind: 'delete', folder },
      { kind: 'run', folder, command: '' },
      { kind: 'run', folder, command: 'ls', timeoutMs: 0 },
    ],
  },
  cancel: { takes: [{}, { reason: 'r'.repeat(300) }], refuses: [{ reason: 'r'.repeat(301) }] },
  answer: { takes: [{ id: 'c', outcome: {} }], refuses: [{ id: 'c', outcome: { exitCode: 0.5 } }] },
})
