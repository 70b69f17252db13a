import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { InputGroup, InputGroupClear } from './input-group.tsx'
import type { TextControlApi } from './text-control.ts'
import { InputRoot, TextareaRoot } from './text-roots.tsx'

afterEach(() => void vi.restoreAllMocks())

const field = page.getByRole('textbox')
const element = () => field.element() as HTMLInputElement
const nextTask = () => new Promise(resolve => setTimeout(resolve))
const log = () => {
  const seen: [string, string][] = []
  return { seen, note: (value: string, { reason }: ChangeDetails) => void seen.push([value, reason]) }
}

test('a refused letter leaves the text and the caret as they were', async () => {
  render(<InputRoot defaultValue="2024" onValueChange={(value, { cancel }) => /\D/.test(value) && cancel()} />)
  element().focus()
  element().setSelectionRange(2, 2)
  await userEvent.keyboard('x')
  expect([element().value, element().selectionStart]).toEqual(['2024', 2])
  await userEvent.keyboard('1')
  expect([element().value, element().selectionStart]).toEqual(['20124', 3])
})

test.each([{ defaultValue: '2024' }, { value: '2024' }])(
  'a composed word is refused once it is done: %o',
  async text => {
    render(<InputRoot {...text} onValueChange={(value, { cancel }) => /\D/.test(value) && cancel()} />)
    element().focus()
    await cdp().send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 })
    expect(element().value).toContain('に')
    await cdp().send('Input.insertText', { text: '日' })
    expect(element().value).toBe('2024')
  },
)

test('a value set by code arrives like typing, once', async () => {
  const { seen, note } = log()
  const controller = createController<TextControlApi>()
  const typed: string[] = []
  const { host } = render(
    <InputRoot controller={controller} onValueChange={note} onChange={event => typed.push(event.target.value)} />,
  )
  let events = 0
  host.addEventListener('input', () => events++)
  expect(controller.setValue('Ada')).toBe(true)
  expect(controller.setValue('Ada')).toBe(false)
  expect({ seen, typed, events }).toEqual({ seen: [['Ada', 'imperative']], typed: ['Ada'], events: 1 })

  element().value = 'written'
  expect(controller.getValue()).toBe('written')
  await expect.element(field).toHaveAttribute('data-filled')
})

test('the newest of two values holds when the page answers a change with another one', async () => {
  const controller = createController<TextControlApi>()
  render(<InputRoot controller={controller} onValueChange={value => value === 'a' && controller.setValue('b')} />)
  controller.setValue('a')
  expect(element().value).toBe('b')
  controller.clear()
  await userEvent.type(element(), 'a')
  expect([element().value, controller.getValue()]).toEqual(['b', 'b'])
})

test('a field that the page controls shows what it passes, without a warning', async () => {
  const warn = vi.spyOn(console, 'error')
  const Page = () => {
    const [name, setName] = useState('')
    return <InputRoot value={name} onValueChange={value => setName(value.toUpperCase())} />
  }
  render(<Page />)
  await userEvent.type(field, 'ada')
  element().setSelectionRange(1, 1)
  await userEvent.keyboard('xy')
  expect([element().value, element().selectionStart]).toEqual(['AXYDA', 3])
  expect(warn).not.toHaveBeenCalled()
})

test('a form reset counts once it is over, unless it or its change was cancelled', async () => {
  const { seen, note } = log()
  let refused = false
  const { host } = render(
    <form onReset={event => refused && event.preventDefault()}>
      <InputRoot
        defaultValue="first"
        onValueChange={(value, details) => {
          note(value, details)
          if (value === 'first' && seen.length === 2) details.cancel()
        }}
      />
    </form>,
  )
  const form = host.querySelector('form')
  await userEvent.fill(field, 'second')
  for (const expected of ['second', 'first']) {
    form?.reset()
    await nextTask()
    expect(element().value).toBe(expected)
  }
  await userEvent.fill(field, 'third')
  refused = true
  form?.reset()
  await nextTask()
  expect(element().value).toBe('third')
  expect(seen.map(([, reason]) => reason)).toEqual(['input-change', 'reset', 'reset', 'input-change'])
})

test.each([
  { shortcut: 'enter', keys: '{Enter}', submits: true },
  { shortcut: 'enter', keys: '{Shift>}{Enter}{/Shift}', submits: false },
  { shortcut: 'mod+enter', keys: '{Enter}', submits: false },
  { shortcut: 'mod+enter', keys: '{Control>}{Enter}{/Control}', submits: true },
  { shortcut: undefined, keys: '{Enter}', submits: false },
])('with the shortcut $shortcut, $keys submits: $submits', async ({ shortcut, keys, submits }) => {
  const sent: string[] = []
  render(<TextareaRoot submitShortcut={shortcut} onSubmit={text => sent.push(text)} />)
  await userEvent.click(field)
  await userEvent.keyboard(`Hi${keys}`)
  expect({ sent, text: element().value }).toEqual(submits ? { sent: ['Hi'], text: 'Hi' } : { sent: [], text: 'Hi\n' })
})

test('the Enter that ends a composed word doesn’t submit', () => {
  const onSubmit = vi.fn()
  render(<TextareaRoot submitShortcut="enter" onSubmit={onSubmit} />)
  const press = (isComposing: boolean) =>
    element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing, bubbles: true }))
  press(true)
  expect(onSubmit).not.toHaveBeenCalled()
  press(false)
  expect(onSubmit).toHaveBeenCalledOnce()
})

test.each([{ isNative: true }, { isNative: false }])('a text area grows with its text ($isNative)', async given => {
  if (!given.isNative) vi.spyOn(CSS, 'supports').mockReturnValue(false)
  const style = { boxSizing: 'border-box', lineHeight: '20px', padding: 0, border: '1px solid' } as const
  const { rerender } = render(<TextareaRoot autoResize rows={1} style={style} />)
  const height = () => element().getBoundingClientRect().height
  await userEvent.fill(field, 'one\ntwo\nthree')
  await expect.poll(height).toBe(62)
  rerender(<TextareaRoot rows={1} style={style} />)
  await expect.poll(height).toBeLessThan(40)
})

test('a group clears its field by button and Escape, and focuses it when pressed', async () => {
  const { seen, note } = log()
  render(
    <InputGroup data-testid="group" style={{ padding: 20 }}>
      <InputRoot onValueChange={note} />
      <InputGroupClear>Clear</InputGroupClear>
    </InputGroup>,
  )
  const clear = page.getByRole('button')
  await expect.element(clear).not.toBeInTheDocument()
  await userEvent.click(page.getByTestId('group'), { position: { x: 5, y: 5 } })
  await userEvent.keyboard('a')
  await userEvent.click(clear)
  expect(document.activeElement).toBe(element())
  await userEvent.keyboard('b')
  await expect.element(clear).toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  expect(seen).toEqual([
    ['a', 'input-change'],
    ['', 'clear-press'],
    ['b', 'input-change'],
    ['', 'clear-press'],
  ])
})
