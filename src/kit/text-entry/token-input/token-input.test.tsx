import { useState } from 'react'
import { expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { openTokenInput, written } from './testing/open-token-input.tsx'
import {
  createTokenInputController,
  TokenInputEditor,
  TokenInputRoot,
  type TokenInputRootProps,
  TokenInputToken,
} from './token-input-parts.tsx'
import type { TokenInputValue } from './token-value.ts'

const ada = { type: 'mention', value: 'u1', label: 'Ada', data: { trigger: '@' } }
const refuseWide: TokenInputRootProps['onValueChange'] = (value, { cancel }) => {
  if (/[^\p{ASCII}]/u.test(written(value) ?? '')) cancel()
}
const editor = page.getByRole('textbox')
const nextTask = () => new Promise(resolve => setTimeout(resolve))
const spoken = () => document.querySelector('[data-ui-sdk-announcer=""]')?.textContent

test('text is typed around tokens and undone word by word', async () => {
  const { input, element, press, reasons } = openTokenInput({ defaultValue: [ada] })
  input.focus()
  expect(await press(' says hi')).toBe('[Ada] says hi')
  expect(new Set(reasons)).toEqual(new Set(['input-change']))
  expect(await press('{Control>}z{/Control}')).toBe('[Ada] says ')
  expect(await press('{Control>}z{/Control}')).toBe('[Ada] ')
  expect(await press('{Control>}zzz{/Control}')).toBe('[Ada]')
  expect(await press('{Control>}{Shift>}z{/Shift}yy{/Control}')).toBe('[Ada] says hi')
  expect(await press('!{Shift>}{Enter}{/Shift}{Enter}x')).toBe('[Ada] says hi!\n\nx')
  expect(element.textContent).toBe('\u200BAda mention\u200B says hi!\n\nx')
})

test('a click beside a token puts the caret there', async () => {
  const { editor: adapter } = openTokenInput({ defaultValue: ['Hi ', ada] })
  await userEvent.click(editor, { position: { x: 200, y: 10 } })
  expect(adapter.selection()).toEqual({ start: 4, end: 4 })
})

test('presses select a line, and leave a caret where a token was selected', async () => {
  const { editor: adapter, press } = openTokenInput({ defaultValue: ['Hi ', ada, ' there\nyou'] })
  await userEvent.tripleClick(editor, { position: { x: 5, y: 10 } })
  expect(adapter.selection()).toEqual({ start: 0, end: 10 })
  await userEvent.click(page.getByText('Ada', { exact: true }))
  await expect.poll(() => adapter.selection()).toEqual({ start: 10, end: 10 })
  expect(await press('!')).toBe('Hi [Ada] there!\nyou')
})

test('the mouse selects backwards over a token', async () => {
  const { editor: adapter } = openTokenInput({ defaultValue: ['Hi ', ada, ' there'] })
  const [x, y] = centerOf(page.getByText('Ada', { exact: true }).element())
  await mouse.down([x + 60, y])
  for (const left of [x, x - 40]) {
    await mouse.drag([left, y])
    await nextTask()
  }
  await mouse.up([x - 40, y])
  await expect.poll(() => adapter.selection()).toEqual({ start: 0, end: 9 })
})

test('an input method replaces a selected token', async () => {
  const { text } = openTokenInput({ defaultValue: ['Hi ', ada, ' there'] })
  await userEvent.click(page.getByText('Ada', { exact: true }))
  await cdp().send('Input.imeSetComposition', { text: 'か', selectionStart: 1, selectionEnd: 1 })
  await cdp().send('Input.insertText', { text: '火' })
  expect(text()).toBe('Hi 火 there')
})

test('a new line scrolls into view', async () => {
  const { input, element, press } = openTokenInput({ defaultValue: ['one\ntwo\nthree'] })
  Object.assign(element.style, { height: '60px', overflow: 'auto' })
  input.focus()
  await press('{Enter}')
  expect(element.scrollTop).toBeGreaterThan(10)
})

test('an arrow key crosses a token in one step', async () => {
  const { input, press, element, editor: adapter } = openTokenInput({ defaultValue: ['a', ada, 'b'] })
  input.focus()
  await press('{ArrowLeft}{ArrowLeft}')
  expect(adapter.selection()).toEqual({ start: 1, end: 1 })
  expect(await press('x{ArrowRight}y')).toBe('ax[Ada]yb')
  element.dir = 'rtl'
  await press('{ArrowLeft}{ArrowRight}{ArrowRight}')
  expect(adapter.selection()).toEqual({ start: 3, end: 3 })
})

test.each([
  { tokenDeletion: undefined, keys: '{Backspace}', left: 'Hi ' },
  { tokenDeletion: undefined, keys: '{Control>}{Backspace}{/Control}', left: 'Hi ' },
  { tokenDeletion: 'select', keys: '{Backspace}', left: 'Hi [Ada]' },
  { tokenDeletion: 'select', keys: '{Backspace}{Backspace}', left: 'Hi ' },
  { tokenDeletion: 'select', keys: '{Backspace}{ArrowLeft}{Backspace}', left: 'Hi[Ada]' },
  { tokenDeletion: 'select', keys: '{Backspace}{Shift>}{ArrowLeft}{/Shift}{Backspace}', left: 'Hi[Ada]' },
  { tokenDeletion: 'revert', keys: '{Backspace}!', left: 'Hi @Ada!' },
] as const)('with $tokenDeletion, $keys after a token leaves $left', async ({ tokenDeletion, keys, left }) => {
  const { input, press } = openTokenInput({ defaultValue: ['Hi ', ada], tokenDeletion })
  input.focus()
  expect(await press(keys)).toBe(left)
})

test('a page that controls the value decides what stands', async () => {
  const input = createTokenInputController()
  const ids = new Set<string>()
  const Page = () => {
    const [value, setValue] = useState<TokenInputValue>(() => [{ ...ada, id: 'first' }, ' '])
    return (
      <TokenInputRoot
        controller={input}
        value={value}
        onValueChange={(next, { cancel }) => {
          for (const part of next) if (typeof part !== 'string') ids.add(part.id)
          if (written(next)?.includes('x')) cancel()
          else if (!written(next)?.includes('y')) setValue(next)
        }}
      >
        <TokenInputEditor />
      </TokenInputRoot>
    )
  }
  render(<Page />)
  const element = editor.element()
  input.focus()
  await userEvent.keyboard('ab{ArrowLeft}')
  await userEvent.keyboard('x')
  expect([written(input.getValue()), element.textContent]).toEqual(['[Ada] ab', '\u200BAda mention\u200B ab'])
  await userEvent.keyboard('y')
  await nextTask()
  expect(element.textContent).toBe('\u200BAda mention\u200B ab')
  await userEvent.keyboard('c')
  expect(written(input.getValue())).toBe('[Ada] acb')
  expect(ids).toEqual(new Set(['first']))
})

test.each([
  {
    rewrite: (text: string) => text.toUpperCase(),
    keys: 'ab cd{ArrowLeft}e',
    shown: 'AB CED',
    undo: 'zz',
    left: 'AB ',
  },
  { rewrite: (text: string) => text.replace('->', '→'), keys: 'a{Home}->b', shown: '→ba', undo: 'z', left: '→a' },
  { rewrite: (text: string) => text.slice(0, 2), keys: 'abcde', shown: 'ab', undo: 'z', left: '' },
])(
  'a page that makes $shown of $keys keeps the caret and the undo steps',
  async ({ rewrite, keys, shown, undo, left }) => {
    const input = createTokenInputController()
    const Page = () => {
      const [value, setValue] = useState<TokenInputValue>([])
      const take = (next: TokenInputValue) =>
        setValue(next.map(part => (typeof part === 'string' ? rewrite(part) : part)))
      return (
        <TokenInputRoot controller={input} value={value} onValueChange={take}>
          <TokenInputEditor />
        </TokenInputRoot>
      )
    }
    render(<Page />)
    input.focus()
    await userEvent.keyboard(keys)
    expect(written(input.getValue())).toBe(shown)
    await userEvent.keyboard(`{Control>}${undo}{/Control}`)
    expect(written(input.getValue())).toBe(left)
  },
)

test.each([
  { given: [ada], composed: '[Ada]火', cancelled: '[Ada]' },
  { given: ['a\n'], composed: 'a\n火', cancelled: 'a\n' },
])('an input method writes after $given', async ({ given, composed, cancelled }) => {
  const { input, text, press } = openTokenInput({ defaultValue: given })
  input.focus()
  const compose = (word: string) =>
    cdp().send('Input.imeSetComposition', { text: word, selectionStart: word.length, selectionEnd: word.length })
  await compose('か')
  await compose('')
  expect(text()).toBe(cancelled)
  await compose('か')
  await cdp().send('Input.insertText', { text: '火' })
  expect(await press('!')).toBe(`${composed}!`)
})

test('an input method is left alone until it is done', async () => {
  const { input, element, text, reasons, press, editor: adapter } = openTokenInput({ defaultValue: ['Hi '] })
  const events: string[] = []
  adapter.subscribe(event => event.type !== 'selection' && events.push(event.type))
  const pending = Promise.withResolvers<object>()
  input.insert(ada, { resolve: pending.promise })
  input.focus()
  await cdp().send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 })
  await cdp().send('Input.imeSetComposition', { text: 'にほ', selectionStart: 2, selectionEnd: 2 })
  pending.resolve({ label: 'Ada L.' })
  await nextTask()
  expect(text()).toBe('Hi [Ada L.] ')
  await cdp().send('Input.insertText', { text: '日本' })
  expect(text()).toBe('Hi [Ada L.] 日本')
  expect(element.textContent).toContain('Ada L.')
  expect(events).toEqual(['input', 'compositionstart', 'input', 'compositionend', 'input'])
  expect(reasons).toEqual(['imperative', 'imperative', 'input-change'])
  expect(await press('{Control>}z{/Control}')).toBe('Hi [Ada L.] ')
})

test('an input method goes on in a text that the page sets meanwhile', async () => {
  const { input, element, text } = openTokenInput({ defaultValue: ['Hi '] })
  input.focus()
  await cdp().send('Input.imeSetComposition', { text: 'か', selectionStart: 1, selectionEnd: 1 })
  input.clear()
  await cdp().send('Input.insertText', { text: '火' })
  expect([text(), element.textContent]).toEqual(['火', '火'])
})

test('the caret stays where it was when the page refuses the text of an input method', async () => {
  const { input, text, press } = openTokenInput({ defaultValue: ['abcd'], onValueChange: refuseWide })
  input.focus()
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}')
  await cdp().send('Input.imeSetComposition', { text: 'ひの', selectionStart: 2, selectionEnd: 2 })
  await nextTask()
  await cdp().send('Input.insertText', { text: 'ひの' })
  expect(text()).toBe('abcd')
  expect(await press('{Backspace}')).toBe('acd')
})

test('the caret is where it was when Tab comes back to the text', async () => {
  const { input, press, editor: adapter } = openTokenInput({ children: <input aria-label="Other" /> })
  input.focus()
  await userEvent.keyboard('hello{ArrowLeft}')
  await expect.poll(() => adapter.selection()?.end).toBe(4)
  await userEvent.keyboard('{Tab}x')
  await expect.element(page.getByLabelText('Other')).toHaveFocus()
  expect(await press('{Shift>}{Tab}{/Shift}!')).toBe('hell!o')
})

test('an input method writes nothing into a read-only text', async () => {
  const { input, element, text, reasons } = openTokenInput({ defaultValue: ['Hi'], readOnly: true })
  input.focus()
  await cdp().send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 })
  await cdp().send('Input.insertText', { text: '日' })
  expect([text(), element.textContent, reasons]).toEqual(['Hi', 'Hi', []])
})

test('only what somebody takes out of the text is told as removed', async () => {
  const { input, press } = openTokenInput()
  input.focus()
  input.insert(ada)
  await expect.poll(spoken).toBe('Inserted mention Ada')
  await nextTask()
  input.setValue([]) // as after sending
  input.insert({ ...ada, label: 'Eve' })
  await expect.poll(spoken).toBe('Inserted mention Eve')
  await press('{Backspace}{Backspace}')
  await expect.poll(spoken).toBe('Removed mention Eve')
})

test('a pending token settles, or leaves without a trace', async () => {
  const { input, text, press } = openTokenInput({ defaultValue: ['ab'] })
  input.focus({ at: 'start' })
  const [good, bad] = [Promise.withResolvers<object>(), Promise.withResolvers<object>()]
  input.insert(ada, { resolve: good.promise })
  expect(text()).toBe('[pending Ada] ab')
  input.insert({ ...ada, label: 'Eve' }, { resolve: bad.promise })
  expect(await press('c')).toBe('[pending Ada] [pending Eve] cab')
  await expect.poll(spoken).toBe('Inserted mention, loading Ada. Inserted mention, loading Eve')
  good.resolve({ value: 'u2', label: 'Ada L.' })
  bad.reject(new Error('offline'))
  await expect.poll(text).toBe('[Ada L.]  cab')
  await expect.poll(spoken).toBe("Ada L. ready. Couldn't add Eve. Removed mention, loading Eve")
  expect(await press('d')).toBe('[Ada L.]  cdab')
  const past = []
  for (let step = 0; step < 6; step++) past.push(await press('{Control>}z{/Control}'))
  expect(past.join()).not.toContain('Eve')
  expect(past.at(-1)).toBe('ab')
  expect(await press('{Control>}y{/Control}')).toBe('[Ada L.] ab')
})

test('enter submits when somebody listens, and breaks the line otherwise', async () => {
  const sent: (string | undefined)[] = []
  const { input, press } = openTokenInput({ onSubmit: value => sent.push(written(value)) })
  input.focus()
  expect(await press('Hi{Shift>}{Enter}{/Shift}{Enter}')).toBe('Hi\n')
  expect(sent).toEqual(['Hi\n'])
})

test('a page handles keys first', async () => {
  const sent: unknown[] = []
  render(
    <TokenInputRoot onSubmit={value => sent.push(value)}>
      <TokenInputEditor onKeyDown={event => event.key === 'Enter' && event.preventDefault()} />
    </TokenInputRoot>,
  )
  await userEvent.click(editor)
  await userEvent.keyboard('a{Enter}')
  expect(sent).toEqual([])
})

test('the value takes part in its form', async () => {
  const { host } = render(
    <form>
      <fieldset>
        <TokenInputRoot name="message" required defaultValue={['Hi ', ada]}>
          <TokenInputEditor />
        </TokenInputRoot>
      </fieldset>
    </form>,
  )
  const form = host.querySelector('form') as HTMLFormElement
  const message = () => new FormData(form).get('message')
  expect(message()).toBe('Hi [@Ada](mention:u1)')
  await userEvent.click(editor)
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}')
  expect([message(), form.checkValidity()]).toEqual(['', false])
  form.reset()
  await expect.poll(message).toBe('Hi [@Ada](mention:u1)')
  host.querySelector('fieldset')?.toggleAttribute('disabled', true)
  await expect.element(editor).toHaveAttribute('contenteditable', 'false')
})

test('a page draws its tokens, which typing leaves alone', async () => {
  let drawn = 0
  const { input, element, press } = openTokenInput({
    defaultValue: [ada],
    renderToken: ({ label }) => {
      drawn++
      return <TokenInputToken className={({ selected }) => (selected ? 'chosen' : '')}>@{label}</TokenInputToken>
    },
  })
  expect(element.textContent).toBe('\u200B@Ada mention\u200B')
  input.focus()
  const before = drawn
  await press('abc')
  expect(drawn).toBe(before)
  await press('{Control>}a{/Control}')
  await expect.element(page.getByText('@Ada')).toHaveClass('chosen')
})
