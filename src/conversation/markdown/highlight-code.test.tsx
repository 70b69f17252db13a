import type { ElementContent } from 'hast'
import { expect, test, vi } from 'vitest'
import { messageCodeLanguage } from './code-languages.ts'
import { highlightCode, loadCodeLanguage, onCodeLanguageLoaded } from './highlight-code.ts'

const shown = (nodes: readonly ElementContent[]) =>
  nodes.map(node => {
    if (node.type === 'text') return node.value
    const [text] = node.type === 'element' ? node.children : []
    return node.type === 'element' && text?.type === 'text' ? { [String(node.properties.className)]: text.value } : node
  })

test('colours code once its language is there', async () => {
  const onLoaded = vi.fn<() => void>()
  onCodeLanguageLoaded(onLoaded)
  await Promise.all([loadCodeLanguage('typescript'), loadCodeLanguage('typescript'), loadCodeLanguage('diff')])
  expect(onLoaded).toHaveBeenCalledTimes(2)
  expect(shown(highlightCode('const a = f(1) // b\nlet b', 'typescript'))).toEqual([
    { 'mw-code-keyword': 'const' },
    ' a = ',
    { 'mw-code-function': 'f' },
    '(',
    { 'mw-code-number': '1' },
    ') ',
    { 'mw-code-comment': '// b' },
    '\n',
    { 'mw-code-keyword': 'let' },
    ' b',
  ])
  expect(shown(highlightCode('+a\n-b', 'diff'))).toEqual([
    { 'mw-code-inserted': '+a' },
    '\n',
    { 'mw-code-invalid': '-b' },
  ])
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

test.each([
  ['TS', 'typescript'],
  ['tsx', 'tsx'],
  ['mermaid', undefined],
  ['constructor', undefined],
])('a block of %s is shown as %s', (word, language) => expect(messageCodeLanguage(word)).toBe(language))
