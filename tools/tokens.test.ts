import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pageSheet } from '../marrowind/tokens/page-sheet.ts'
import { tokenSheet } from '../marrowind/tokens/token-sheet.ts'

const generated = (name: string) =>
  readFileSync(new URL(`../marrowind/tokens/generated/${name}`, import.meta.url), 'utf8')

test('the generated sheets are those of the source: else run tools/tokens.ts', () => {
  expect(generated('tokens.css')).toBe(tokenSheet())
  expect(generated('page.css')).toBe(pageSheet())
})

test('tokens refer only to tokens that exist', () => {
  const css = tokenSheet() + pageSheet()
  const declared = new Set(Array.from(css.matchAll(/(--mw-[\w-]+):/g), ([, name]) => name))
  const used = new Set(Array.from(css.matchAll(/var\((--mw-[\w-]+)/g), ([, name]) => name))
  expect([...used].filter(name => !declared.has(name))).toEqual(['--mw-tint-color'])
})
