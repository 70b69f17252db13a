import type { Element, ElementContent } from 'hast'
import { expect, test } from 'vitest'
import { highlightCode, highlightCodeBlocks, loadCodeLanguage } from './highlight-code.ts'

const element = (tagName: string, children: ElementContent[], ...className: string[]): Element => ({
  type: 'element',
  tagName,
  properties: { className },
  children,
})
const text = (value: string): ElementContent => ({ type: 'text', value })

test('a block is plain while its language comes, and coloured up to its longest', async () => {
  const rows = { short: '+a\n-b', longest: '+'.padEnd(24_000), 'too long': '+'.padEnd(24_001) }
  const highlighted = (value: string) => {
    const code = element('code', [text(value)], 'language-patch')
    highlightCodeBlocks()({ type: 'root', children: [element('div', [element('pre', [code])])] })
    return code.children
  }
  expect(highlighted(rows.short)).toEqual([text(rows.short)])
  await loadCodeLanguage('diff')
  expect(highlighted(rows.short)).toEqual([
    element('span', [text('+a')], 'mw-code-inserted'),
    text('\n'),
    element('span', [text('-b')], 'mw-code-invalid'),
  ])
  expect(highlighted(rows.longest)).toMatchObject([{ tagName: 'span' }])
  expect(highlighted(rows['too long'])).toEqual([text(rows['too long'])])
})

test('keeps the 64 blocks that were used last', async () => {
  await loadCodeLanguage('diff')
  const first = highlightCode('+first', 'diff')
  const second = highlightCode('+second', 'diff')
  for (let index = 0; index < 62; index++) highlightCode(`+${index}`, 'diff')
  expect(highlightCode('+first', 'diff')).toBe(first)
  highlightCode('+one more', 'diff')
  expect(highlightCode('+first', 'diff')).toBe(first)
  expect(highlightCode('+second', 'diff')).not.toBe(second)
})
