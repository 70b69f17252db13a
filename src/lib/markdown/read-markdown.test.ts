import { expect, test, vi } from 'vitest'
import { readMarkdown } from './read-markdown.ts'

test('a busy computer takes the looks only from long texts', () => {
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 500))
  const kinds = (text: string) => readMarkdown(text).children.map(({ type }) => type)
  expect([kinds('# Plan'), kinds(`# Plan\n${'a'.repeat(500)}`)]).toEqual([['heading'], ['paragraph']])
})
