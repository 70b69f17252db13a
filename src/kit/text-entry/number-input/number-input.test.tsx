import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { enclosingField } from '#kit/controls/field/testing/enclosing-field.ts'
import { FieldContext } from '#kit/controls/field/use-field-control.tsx'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { NumberInputApi } from './number-input-api.ts'
import {
  NumberInputControl,
  NumberInputDecrement,
  NumberInputIncrement,
  NumberInputRoot,
  type NumberInputRootProps,
  NumberInputScrubArea,
} from './number-input-parts.tsx'

const field = page.getByRole('textbox')
const element = () => field.element() as HTMLInputElement
const up = page.getByRole('button', { name: 'More' })

let log: (readonly [event: string, value: number | null, reason: string])[]
beforeEach(() => {
  log = []
})
const Input = (props: Omit<NumberInputRootProps, 'children'>) => (
  <NumberInputRoot
    onValueChange={(value, { reason }) => void log.push(['change', value, reason])}
    onValueCommit={(value, { reason }) => void log.push(['commit', value, reason])}
    {...props}
  >
    <NumberInputScrubArea>Amount</NumberInputScrubArea>
    <NumberInputControl />
    <NumberInputDecrement>Less</NumberInputDecrement>
    <NumberInputIncrement>More</NumberInputIncrement>
  </NumberInputRoot>
)
const commits = () => log.filter(([event]) => event === 'commit')

test('a typed number counts at once, and is brought onto the grid when the person is done', async () => {
  render(<Input min={0} max={22} step={5} />)
  await userEvent.type(field, 'x-2')
  expect(element().value).toBe('2')
  await userEvent.type(field, '3')
  expect(log).toEqual([['change', 2, 'input-change']])
  await userEvent.keyboard('{Enter}')
  expect(element().value).toBe('20')
  expect(log.slice(1)).toEqual([
    ['change', 20, 'input-commit'],
    ['commit', 20, 'input-commit'],
  ])
})

test('keys step, and the end of a held key commits once', async () => {
  render(<Input defaultValue={7} min={0} max={22} step={5} smallStep={0.5} />)
  await userEvent.click(field)
  await userEvent.keyboard('{ArrowUp>3/}')
  expect(log).toEqual([
    ['change', 10, 'step-key'],
    ['change', 15, 'step-key'],
    ['change', 20, 'step-key'],
    ['commit', 20, 'step-key'],
  ])
  const shown: string[] = []
  for (const keys of ['{Alt>}{ArrowDown}{/Alt}', '{Home}', '{Shift>}{ArrowUp}{/Shift}', '{PageDown}', '{End}']) {
    await userEvent.keyboard(keys)
    shown.push(element().value)
  }
  expect(shown).toEqual(['19.5', '0', '20', '0', '20'])
})

test('a button steps while the mouse holds it, up to the end of the range', async () => {
  render(<Input defaultValue={17} min={0} max={20} />)
  await mouse.down(centerOf(up.element()))
  expect(element().value).toBe('18')
  expect(document.activeElement).toBe(element())
  await expect.poll(() => element().value).toBe('20')
  await expect.element(up).toBeDisabled()
  expect(commits()).toEqual([])
  await mouse.up(centerOf(up.element()))
  expect(commits()).toEqual([['commit', 20, 'increment-press']])
})

test('a finger steps when it is lifted, assistive technology when it clicks', async () => {
  render(<Input defaultValue={1} />)
  await finger.down(centerOf(up.element()))
  expect(log).toEqual([])
  await finger.up()
  await expect
    .poll(() => log)
    .toEqual([
      ['change', 2, 'increment-press'],
      ['commit', 2, 'increment-press'],
    ])
  ;(up.element() as HTMLElement).click()
  expect(log.slice(2)).toEqual([
    ['change', 3, 'increment-press'],
    ['commit', 3, 'increment-press'],
  ])
})

test('a button that the page disables does nothing', async () => {
  render(
    <NumberInputRoot defaultValue={1}>
      <NumberInputControl />
      <NumberInputIncrement disabled>
        <i>More</i>
      </NumberInputIncrement>
    </NumberInputRoot>,
  )
  await mouse.click(centerOf(up.element()))
  await finger.tap(centerOf(up.element()))
  await userEvent.type(field, '0')
  expect(element().value).toBe('10')
})

test('pressing a button goes on from what was typed', async () => {
  render(<Input />)
  await userEvent.type(field, '5')
  await mouse.click(centerOf(up.element()))
  expect(log).toEqual([
    ['change', 5, 'input-change'],
    ['change', 6, 'increment-press'],
    ['commit', 6, 'increment-press'],
  ])
})

test('dragging changes the number by whole steps, a click selects it', async () => {
  render(<Input defaultValue={10} />)
  const [x, y] = centerOf(page.getByText('Amount').element())
  await mouse.down([x, y])
  await mouse.drag([x + 9, y])
  await expect.poll(() => element().value).toBe('14')
  await mouse.drag([x + 10, y])
  await expect.poll(() => element().value).toBe('15')
  expect(getSelection()?.toString()).toBe('')
  await mouse.up([x + 10, y])
  expect(commits()).toEqual([['commit', 15, 'scrub']])
  expect(document.activeElement).toBe(document.body)
  await mouse.click([x, y])
  expect([document.activeElement, element().selectionEnd]).toEqual([element(), 2])
})

test('the wheel steps a focused field, and commits when it rests', async () => {
  render(<Input wheel defaultValue={0} />)
  const turn = (init: WheelEventInit) => {
    const event = new WheelEvent('wheel', { bubbles: true, cancelable: true, ...init })
    element().dispatchEvent(event)
    return event.defaultPrevented
  }
  expect(turn({ deltaY: -100 })).toBe(false)
  element().focus()
  expect([turn({ deltaY: -100 }), turn({ deltaX: -100, shiftKey: true }), turn({ deltaX: 5, deltaY: 1 })]).toEqual([
    true,
    true,
    false,
  ])
  await expect.element(field).toHaveValue('11')
  await expect.poll(commits).toEqual([['commit', 11, 'wheel']])
})

test('a page that holds the value has the last word', async () => {
  const Page = () => {
    const [value, setValue] = useState<number | null>(1)
    return (
      <Input
        value={value}
        onValueChange={next => setValue(next === null ? null : Math.min(next, 50))}
        onValueCommit={(next, { reason }) => void log.push(['commit', next, reason])}
      />
    )
  }
  render(<Page />)
  await userEvent.fill(field, '1.')
  expect(element().value).toBe('1.')
  await userEvent.type(field, '5')
  await userEvent.keyboard('{Enter}')
  expect(element().value).toBe('2')
  await userEvent.fill(field, '70')
  expect(element().value).toBe('50')
  await userEvent.tab()
  expect(commits()).toEqual([
    ['commit', 2, 'input-commit'],
    ['commit', 50, 'input-change'],
  ])
})

test('the number is written as the page and the format ask', async () => {
  const { rerender } = render(
    <div lang="de">
      <Input defaultValue={1234.5} step={0.5} />
    </div>,
  )
  await expect.element(field).toHaveValue('1.234,5')
  await userEvent.fill(field, '')
  await userEvent.type(field, '1,234.5')
  expect(element().value).toBe('1,2345')
  rerender(
    <div lang="de">
      <Input locale="en-US" format={{ style: 'percent' }} />
    </div>,
  )
  await userEvent.fill(field, '50')
  await userEvent.tab()
  expect(element().value).toBe('50%')
  expect(log.at(-1)).toEqual(['commit', 0.5, 'input-change'])
})

test('code changes the number without a commit', async () => {
  const controller = createController<NumberInputApi>()
  render(<Input controller={controller} max={10} />)
  expect([controller.setValue(12.4), controller.setValue(99), controller.increment()]).toEqual([true, false, false])
  expect(controller.decrement()).toBe(true)
  await userEvent.click(field)
  await userEvent.tab()
  expect([element().value, log]).toEqual([
    '9',
    [
      ['change', 10, 'imperative'],
      ['change', 9, 'imperative'],
    ],
  ])
})

test('a form gets the number, disables the input and takes it back', async () => {
  const heard: string[] = []
  const Form = ({ busy = false }) => (
    <form onInput={({ target }) => target instanceof HTMLInputElement && heard.push(`${target.type} ${target.value}`)}>
      <fieldset disabled={busy}>
        <Input name="amount" defaultValue={1000} />
      </fieldset>
    </form>
  )
  const { host, rerender } = render(<Form />)
  const form = host.querySelector('form') ?? undefined
  const sent = () => Object.fromEntries(new FormData(form))
  expect(sent()).toEqual({ amount: '1000' })
  await userEvent.fill(field, '2,5')
  expect(sent()).toEqual({ amount: '25' })
  expect(heard).toEqual(['text 2,5', 'hidden 25'])
  form?.reset()
  await expect.element(field).toHaveValue('1,000')
  expect(sent()).toEqual({ amount: '1000' })
  rerender(<Form busy />)
  await expect.element(up).toHaveAttribute('data-disabled')
  expect(sent()).toEqual({})
})

test('inside a field it is the field’s control', () => {
  const { host } = render(
    <FieldContext value={enclosingField({ disabled: true }).field}>
      <Input />
    </FieldContext>,
  )
  expect(element().matches('#field-control[aria-labelledby="label"]:disabled')).toBe(true)
  expect(up.element().getAttribute('aria-controls')).toBe('field-control')
  expect(host.querySelector('[type=hidden]')?.matches('[name=field]:disabled')).toBe(true)
})
