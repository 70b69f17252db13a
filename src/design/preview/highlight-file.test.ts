import { isValidElement } from 'react'
import { expect, test } from 'vitest'
import { highlightFile } from './highlight-file.ts'

test.each([
  { text: 'const a = 1', language: 'typescript', colored: true },
  { text: 'const a = 1', language: undefined, colored: false },
  { text: 'const a = 1', language: 'unheard-of', colored: false },
  { text: 'const a = 1'.padEnd(200_001), language: 'typescript', colored: false },
])('$language of $text.length letters is coloured: $colored', ({ text, language, colored }) => {
  const drawn = highlightFile(text, language)
  if (!colored) return expect(drawn).toBe(text)
  const [keyword, rest] = Array.isArray(drawn) ? drawn : []
  expect(isValidElement(keyword) && keyword.props).toMatchObject({ className: 'hljs-keyword', children: 'const' })
  expect(rest).toBe(' a = ')
})
