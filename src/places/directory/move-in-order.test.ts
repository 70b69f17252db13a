import { expect, test } from 'vitest'
import type { CommandResult } from '#src/records/commands/commands.ts'
import { moveInOrder } from './move-in-order.ts'

test('each channel moves after the one before it, until one may not', async () => {
  const moves: unknown[] = []
  const refused = Object.assign(new Error('Not here'), { code: 'NOT_ALLOWED', requestId: 'r' })
  const move = (input: { id: string; after: string | null }) => {
    moves.push([input.id, input.after])
    const settled: CommandResult = input.id === 'c3' ? { ok: false, error: refused } : { ok: true, value: null }
    return { result: Promise.resolve(settled) }
  }
  await expect(moveInOrder(move, 's1', ['c1', '', 'c2', 'c3', 'c4'])).rejects.toThrow('Not here')
  expect(moves).toEqual([
    ['c1', null],
    ['c2', 'c1'],
    ['c3', 'c2'],
  ])
})
