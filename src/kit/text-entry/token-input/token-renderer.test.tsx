import { afterEach, expect, test } from 'vitest'
import { tokensToHtml } from './token-html.ts'
import { createTokenRenderer } from './token-renderer.ts'
import { normalizeTokenValue, type TokenInputValue } from './token-value.ts'

const editors: HTMLElement[] = []
afterEach(() => editors.splice(0).forEach(editor => editor.remove()))

const describe = () => 'mention'
const ada = { type: 'mention', value: 'u1', label: 'Ada' }
const [token = '', other = ''] = normalizeTokenValue([ada, { ...ada, label: 'Eve <3' }])

function open(html = '') {
  const editor = document.body.appendChild(document.createElement('div'))
  editor.contentEditable = 'true'
  editor.style.cssText = 'white-space:pre-wrap;padding:7px;border:1px solid;font:16px/20px monospace'
  editor.innerHTML = html
  editors.push(editor)
  let hostChanges = 0
  const renderer = createTokenRenderer(editor, { describe, customContent: () => false, onHosts: () => hostChanges++ })
  return { editor, renderer, hostChanges: () => hostChanges }
}
const read = (renderer: ReturnType<typeof createTokenRenderer>) => normalizeTokenValue(renderer.read())

test('what stands in the editor is kept from one value to the next', () => {
  const { editor, renderer, hostChanges } = open()
  renderer.render(['Hi ', token, ' and ', other])
  const [greeting, host] = editor.childNodes
  renderer.render([token, ' and ', other, '!'])
  expect([...editor.childNodes].slice(0, 2)).toEqual([greeting, host])
  expect(hostChanges()).toBe(1)
  renderer.render(['Hi'])
  expect(editor.innerHTML).toBe('Hi')
  expect(hostChanges()).toBe(2)
})

test('a token that the browser itself replaced is forgotten', () => {
  const { editor, renderer, hostChanges } = open()
  renderer.render(['Hi ', token])
  editor.replaceChildren('Hi you')
  renderer.render(read(renderer))
  expect([renderer.hosts(), hostChanges()]).toEqual([[], 2])
})

test.each<{ value: TokenInputValue }>([
  { value: ['one ', token, ' two'] },
  { value: [token, other] },
  { value: ['line\n'] },
  { value: ['a\nb ', token] },
])('every offset of $value has a place for the caret', ({ value }) => {
  const { editor, renderer } = open()
  editor.focus()
  renderer.render(value)
  expect(read(renderer)).toEqual(value)
  const length = value.reduce((sum, part) => sum + (typeof part === 'string' ? part.length : 1), 0)
  for (let offset = 0; offset <= length; offset++) {
    renderer.select({ start: offset, end: offset })
    expect(renderer.selection()).toEqual({ start: offset, end: offset })
  }
  renderer.select({ start: 0, end: length })
  expect(renderer.selection()).toEqual({ start: 0, end: length })
  expect(getSelection()?.focusNode).not.toBe(editor.lastElementChild)
})

test('a selection that reaches into a token takes all of it', () => {
  const { editor, renderer } = open()
  renderer.render(['a', token, 'b'])
  const label = renderer.hosts()[0]?.host.firstChild
  if (!label) throw new Error('no label')
  getSelection()?.setBaseAndExtent(editor.firstChild ?? editor, 1, label, 2)
  expect(renderer.selection()).toEqual({ start: 1, end: 2 })
  getSelection()?.collapse(label, 2)
  expect(renderer.selection()).toEqual({ start: 1, end: 1 })
  getSelection()?.collapse(label, 3)
  expect(renderer.selection()).toEqual({ start: 2, end: 2 })
})

test.each([
  { html: '<div>one</div><div>two</div>three', text: 'one\ntwothree' },
  { html: 'one<div>two<p>three</p></div>', text: 'one\ntwo\nthree' },
  { html: 'one<br>two<br data-ui-sentinel="">', text: 'one\ntwo' },
  { html: '<div>one<br></div><div><br></div>', text: 'one\n' },
  { html: '<b>one</b> <i>two\u200B</i>', text: 'one two' },
])('reads what browsers make of lines: $html', ({ html, text }) => {
  expect(read(open(html).renderer)).toEqual([text])
})

test('finds what was typed into the painted text', () => {
  const value: TokenInputValue = ['Say "hi" & ', token, ' <b>']
  const { editor, renderer } = open(tokensToHtml(value, describe))
  expect(editor.textContent).toBe('Say "hi" & \u200BAda mention\u200B <b>')
  expect(renderer.typedBeforeBind(value)).toBeUndefined()
  editor.append('!')
  expect(renderer.typedBeforeBind(value)).toEqual(['Say "hi" & ', token, ' <b>!'])
})

test('knows where the caret stands', () => {
  const { editor, renderer } = open()
  const { left, top } = editor.getBoundingClientRect()
  expect(renderer.rectAt(0)).toEqual({ x: left + 8, y: top + 8, width: 0, height: 20 })
  renderer.render(['ab\n', token])
  const at = (offset: number) => {
    const { x = 0, y = 0, height = 0 } = renderer.rectAt(offset) ?? {}
    return [Math.round(x - left), Math.floor((y + height / 2 - top - 8) / 20)]
  }
  expect(at(0)).toEqual([8, 0])
  expect(at(2)[0]).toBeGreaterThan(20)
  expect(at(3)).toEqual([8, 1])
  expect(at(4)[0]).toBeGreaterThan(30)
  renderer.render(['a\n\n'])
  expect([at(2), at(3)]).toEqual([
    [8, 1],
    [8, 2],
  ])
  editor.remove()
  expect(renderer.rectAt(0)).toBeUndefined()
})
