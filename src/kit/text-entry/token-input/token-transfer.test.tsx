import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { openTokenInput } from './testing/open-token-input.tsx'

const ada = { type: 'mention', value: 'u1', label: 'Ada "L" <3' }

function open(value: readonly (string | typeof ada)[], copy?: 'label') {
  const plain = <textarea aria-label="Plain" />
  const { element, editor, input } = openTokenInput({ defaultValue: value, copy, children: plain })
  const text = () =>
    input
      .getValue()
      ?.map(part => (typeof part === 'string' ? part : `[${part.value}]`))
      .join('')
  const dispatch = (type: 'paste' | 'drop' | 'dragstart', data: DataTransfer, at = 0, init: DragEventInit = {}) => {
    const { x = 0, y = 0 } = editor.rectAt(at) ?? {}
    const event =
      type === 'paste'
        ? new ClipboardEvent(type, { clipboardData: data, bubbles: true, cancelable: true })
        : new DragEvent(type, { ...init, dataTransfer: data, clientX: x + 1, clientY: y + 5, cancelable: true })
    element.dispatchEvent(event)
    return event.defaultPrevented
  }
  return { input, editor, text, dispatch }
}
function dataOf(texts: { readonly [type: string]: string }) {
  const data = new DataTransfer()
  for (const [type, text] of Object.entries(texts)) data.setData(type, text)
  return data
}

test('tokens survive the clipboard, and become text elsewhere', async () => {
  const { input, text } = open(['Hi ', ada, '!'])
  input.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  await userEvent.copy()
  await userEvent.keyboard('{ArrowRight}')
  await userEvent.paste()
  expect(text()).toBe('Hi [u1]!Hi [u1]!')
  const ids = input.getValue()?.flatMap(part => (typeof part === 'string' ? [] : [part.id]))
  expect(new Set(ids).size).toBe(2)
  await userEvent.keyboard('{Shift>}{ArrowLeft}{ArrowLeft}{/Shift}')
  await userEvent.cut()
  expect(text()).toBe('Hi [u1]!Hi ')
  await userEvent.click(page.getByLabelText('Plain'))
  await userEvent.paste()
  await expect.element(page.getByLabelText('Plain')).toHaveValue('[@Ada "L" <3](mention:u1)!')
})

test('lines and cells stay apart in a rich text', async () => {
  const { input, dispatch } = open(['a\nb\tc'])
  input.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  const data = new DataTransfer()
  dispatch('dragstart', data)
  expect(data.getData('text/html')).toContain('>a<br>b<span style="white-space:pre">\t</span>c<')
})

test('labels are copied where the page wants text', async () => {
  const { input } = open([ada], 'label')
  input.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  await userEvent.copy()
  await userEvent.click(page.getByLabelText('Plain'))
  await userEvent.paste()
  await expect.element(page.getByLabelText('Plain')).toHaveValue(ada.label)
})

test.each([
  { name: 'lines from Windows', data: dataOf({ 'text/plain': 'one\r\ntwo\rthree' }), text: 'one\ntwo\nthree' },
  { name: 'token text', data: dataOf({ 'text/plain': 'to [@Eve](mention:u2)' }), text: 'to [u2]' },
  {
    name: 'a rich text that quotes a token',
    data: dataOf({
      'text/plain': 'Ask Eve today',
      'text/html': '<p>Ask <span data-ui-tokens="[@Eve](mention:u2)">Eve</span> today</p>',
    }),
    text: 'Ask Eve today',
  },
  {
    name: 'tokens alone, as browsers wrap them',
    data: dataOf({
      'text/plain': 'Eve',
      'text/html':
        '<html><body>\n<!--StartFragment--><span data-ui-tokens="[@Eve](mention:u2)">Eve</span><!--EndFragment-->\n</body></html>',
    }),
    text: '[u2]',
  },
  { name: 'invisible spaces', data: dataOf({ 'text/plain': 'a\u200Bb' }), text: 'ab' },
  { name: 'invisible spaces alone, which replace nothing', data: dataOf({ 'text/plain': '\u200B' }), text: 'old' },
  { name: 'a picture, which replaces nothing', data: new DataTransfer(), text: 'old' },
])('pastes $name', async ({ data, text: expected }) => {
  const { input, editor, text, dispatch } = open(['old'])
  input.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  expect(dispatch('paste', data)).toBe(true)
  expect(text()).toBe(expected)
  const length = expected.replace(/\[.*\]/, '-').length
  expect(editor.selection()).toEqual({ start: expected === 'old' ? 0 : length, end: length })
})

test.each([
  { name: 'forwards', at: 5, init: {}, text: '--[u1]ab' },
  { name: 'backwards', at: 0, init: {}, text: 'ab--[u1]' },
  { name: 'onto itself', at: 2, init: {}, text: '-ab-[u1]' },
  { name: 'as a copy', at: 0, init: { altKey: true }, text: 'ab-ab-[u1]' },
])('drags text $name', async ({ at, init, text: expected }) => {
  const { input, text, dispatch } = open(['-ab-', ada])
  input.focus({ at: 'start' })
  await userEvent.keyboard('{ArrowRight}{Shift>}{ArrowRight}{ArrowRight}{/Shift}')
  const data = new DataTransfer()
  dispatch('dragstart', data)
  expect(dispatch('drop', data, at, init)).toBe(true)
  expect(text()).toBe(expected)
})
