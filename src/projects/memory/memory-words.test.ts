import { expect, test } from 'vitest'
import type { Summary } from '#modules/memory/data.ts'
import { memoryFillWord, memoryWriteProblem, sortMemoryEntries } from './memory-words.ts'

test.each([
  [159, undefined],
  [160, 'Almost full'],
  [200, 'Full'],
])('%d entries say "%s"', (count, word) => expect(memoryFillWord(count)).toBe(word))

test('entries of the same time stand by their names, backwards', () => {
  const entry = (name: string, updatedAt: string): Summary => ({
    id: `p1:${name}`,
    placeId: 'p1',
    name,
    description: '',
    type: 'project',
    updatedAt,
    writtenBy: 'u1',
  })
  const entries = [entry('a', '2026-01-01'), entry('b', '2026-01-01'), entry('c', '2026-01-02')]
  expect(sortMemoryEntries(entries).map(({ name }) => name)).toEqual(['c', 'b', 'a'])
})

test('a bare refusal is put into words', () => {
  const { detail } = memoryWriteProblem({ code: 'FORBIDDEN', message: 'Not allowed' })
  expect(detail).toBe('Changing this project’s memory takes a member who can write to it. Your text is still here.')
})
