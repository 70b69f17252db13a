import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { messageCodeLanguage } from './code-languages.ts'
import { ColoredCode } from './colored-code.tsx'

const shown = (host: Element) =>
  Array.from(host.childNodes, node =>
    node instanceof Element ? { [node.className]: node.textContent } : node.textContent,
  )

test('colours code, also while more of it is written', async () => {
  const code = 'const a = f(1) // b\nlet b'
  const { host, rerender } = render(<ColoredCode code={code} language="typescript" />)
  expect(host.textContent).toBe(code)
  const colored = [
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
  ]
  await expect.poll(() => shown(host)).toEqual(colored)
  rerender(<ColoredCode code={`${code} = 2`} language="typescript" />)
  expect(shown(host)).toEqual([...colored, ' = 2'])
  await expect.poll(() => shown(host).at(-1)).toEqual({ 'mw-code-number': '2' })
})

test('leaves code plain that takes too long, and colours what comes after it', async () => {
  render(<ColoredCode code={`a ${'~'.repeat(15_000)}`} language="markdown" />)
  const { host } = render(<ColoredCode code="+a" language="diff" />)
  await expect.poll(() => shown(host), { timeout: 15_000 }).toEqual([{ 'mw-code-inserted': '+a' }])
})

test.each([
  ['TS', 'typescript'],
  ['tsx', 'tsx'],
  ['mermaid', undefined],
  ['constructor', undefined],
])('a block of %s is shown as %s', (word, language) => expect(messageCodeLanguage(word)).toBe(language))
