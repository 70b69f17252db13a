import { expect, test } from 'vitest'
import { testContract } from '../testing/test-contract.ts'
import { thread } from './contract.ts'
import { isSetAside } from './data.ts'

const started = { projectId: 'p', title: ` ${'t'.repeat(200)} ` }

testContract(thread, {
  start: {
    takes: [{ ...started, brief: 'b'.repeat(20_000) }],
    refuses: [
      { projectId: 'p', title: 't'.repeat(201) },
      { projectId: 'p', title: '  ' },
      { ...started, brief: 'b'.repeat(20_001) },
    ],
  },
  setAside: { refuses: [{ id: 'th', until: 'tomorrow' }] },
})

test('a thread is back the moment its time has come', () => {
  const now = Date.parse('2026-12-01T14:00:00.000Z')
  expect(isSetAside({ asideUntil: '2026-12-01T14:00:00.001Z' }, now)).toBe(true)
  expect(isSetAside({ asideUntil: '2026-12-01T14:00:00.000Z' }, now)).toBe(false)
})
