import { expect, test } from 'vitest'
import { highlightFile } from './highlight-file.ts'

test('colours the languages that it knows', () => {
  const text = 'const a = 1'
  const [keyword, rest] = highlightFile({ text, language: 'typescript' }) ?? []
  expect(keyword).toMatchObject({ properties: { className: ['hljs-keyword'] }, children: [{ value: 'const' }] })
  expect(rest).toMatchObject({ value: ' a = ' })
  expect(highlightFile({ text, language: 'unheard-of' })).toBe(undefined)
})
