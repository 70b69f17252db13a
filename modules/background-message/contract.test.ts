import { testContract } from '../testing/test-contract.ts'
import { backgroundMessage } from './contract.ts'

const sent = (text: string, kind = 'thread') => ({ to: { kind, id: 't' }, text })

testContract(backgroundMessage, {
  send: {
    takes: [sent(` ${'t'.repeat(20_000)} `), sent('t', 'k'.repeat(40))],
    refuses: [sent(' '), sent('t'.repeat(20_001)), sent('t', 'k'.repeat(41))],
  },
})
