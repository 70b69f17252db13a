import { expect, test } from 'vitest'
import { wholeAnswer } from './whole-answer.ts'

const rows = Array.from({ length: 5 }, (_, index) => ({ id: `r${5 - index}`, createdAt: `t${5 - index}` }))
type Input = { readonly before?: string; readonly cursor?: string; readonly limit?: number }
const afterRow = (name: unknown) => rows.slice(rows.findIndex(({ id }) => id === name) + 1)

test.each([
  [
    'next' as const,
    ({ cursor = '0', limit = 2 }: Input) => {
      const end = Number(cursor) + limit
      return { items: rows.slice(Number(cursor), end), ...(end < rows.length && { next: String(end) }) }
    },
    { items: rows },
  ],
  ['id' as const, ({ before, limit = 2 }: Input) => afterRow(before).slice(0, limit), rows],
  ['createdAt|id' as const, ({ before, limit = 2 }: Input) => afterRow(before?.split('|')[1]).slice(0, limit), rows],
  // It knows no `before`.
  ['id' as const, () => rows.slice(0, 2), rows.slice(0, 2)],
])('a list by %s is read to its end', async (pages, answer: (input: Input) => unknown, whole) => {
  const ask = async (input: unknown) => answer(Object(input))
  expect(await wholeAnswer(ask, { limit: 2 }, pages)).toEqual(whole)
})
