import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import type { ApiOf } from '#kit/core/declaring/define-component.ts'
import { render } from '#src/lib/testing/render.tsx'
import { ListboxItem, ListboxRoot, type ListboxRootProps } from './listbox-parts.tsx'
import type { listbox } from './listbox.ts'

const FRUIT = ['Apple', 'Banana', 'Cherry', 'Date', 'Elderberry']
const option = (name: string) => page.getByRole('option', { name, exact: true })
const selected = () =>
  Array.from(document.querySelectorAll('[role=option][aria-selected=true]'), element => element.textContent)
const focused = () => document.activeElement?.textContent
const nextTask = () => new Promise(resolve => setTimeout(resolve))

function Fruit(props: ListboxRootProps) {
  return (
    <ListboxRoot {...props}>
      {FRUIT.map(fruit => (
        <ListboxItem key={fruit} value={fruit} disabled={fruit === 'Date'}>
          {fruit}
        </ListboxItem>
      ))}
    </ListboxRoot>
  )
}

test('the selection follows the keys in a list of which one item is selected', async () => {
  const onValueChange = vi.fn()
  render(<Fruit defaultValue="Banana" onValueChange={onValueChange} />)
  await userEvent.keyboard('{Tab}')
  expect(focused()).toBe('Banana')
  await userEvent.keyboard('{ArrowDown}')
  expect([focused(), selected()]).toEqual(['Cherry', ['Cherry']])
  await userEvent.keyboard('{Control>}{ArrowDown}{/Control}')
  expect([focused(), selected()]).toEqual(['Elderberry', ['Cherry']])
  await userEvent.keyboard('{ArrowDown}')
  expect([focused(), selected()]).toEqual(['Apple', ['Apple']])
  await userEvent.keyboard('ch')
  expect(selected()).toEqual(['Cherry'])
  const reasons = onValueChange.mock.calls.map(([value, { reason, source }]) => [value, reason, source])
  expect(reasons.slice(0, 2)).toEqual([
    ['Cherry', 'list-navigation', 'keyboard'],
    ['Apple', 'list-navigation', 'keyboard'],
  ])
  await userEvent.keyboard('{Tab}')
  expect(document.querySelector('[data-highlighted]')).toBe(null)
})

test('several items are toggled, and selected in ranges and all at once', async () => {
  render(<Fruit multiple />)
  await userEvent.keyboard('{Tab}{ArrowDown}')
  expect([focused(), selected()]).toEqual(['Banana', []])
  await userEvent.keyboard('{ >4/}')
  await userEvent.keyboard('{Shift>}{ArrowDown}{ArrowDown}{ArrowDown}{/Shift}')
  expect([focused(), selected()]).toEqual(['Elderberry', ['Banana', 'Cherry', 'Elderberry']])
  await userEvent.keyboard('{Control>}a{/Control}')
  expect(selected()).toHaveLength(4)
  await userEvent.keyboard('{Control>}a{/Control}')
  expect(selected()).toEqual([])
  await userEvent.click(option('Cherry'))
  await userEvent.click(option('Apple'), { modifiers: ['Shift'] })
  expect(selected()).toEqual(['Apple', 'Banana', 'Cherry'])
})

test('pressing the selected item clears it where that is allowed; arriving on it does not', async () => {
  render(<Fruit deselectable />)
  await userEvent.click(option('Apple'))
  await userEvent.keyboard('{ArrowDown}{ArrowUp}')
  expect(selected()).toEqual(['Apple'])
  await userEvent.keyboard('{Enter}')
  expect(selected()).toEqual([])
  await userEvent.click(option('Apple'))
  await userEvent.click(option('Apple'))
  expect(selected()).toEqual([])
  await userEvent.click(option('Date'), { force: true })
  expect(selected()).toEqual([])
})

test.each([
  {
    name: 'left leads on in a list that reads from the right',
    orientation: 'horizontal',
    keys: '{ArrowLeft}',
    at: '1',
  },
  { name: 'pages do not go round the end', keys: '{ArrowDown}{PageDown}{PageDown}', at: '19' },
  { name: 'pages skip ten', keys: '{ArrowDown}{ArrowDown}{PageDown}', at: '12' },
] as const)('$name', async ({ keys, at, ...props }) => {
  render(
    <div dir="rtl">
      <ListboxRoot items={Array.from({ length: 20 }, (_, index) => String(index))} {...props} />
    </div>,
  )
  await userEvent.keyboard(`{Tab}${keys}`)
  expect(focused()).toBe(at)
})

test('a list that is disabled while it has the focus highlights nothing, also afterwards', async () => {
  const { rerender } = render(<Fruit />)
  await userEvent.keyboard('{Tab}{ArrowDown}')
  rerender(<Fruit disabled />)
  rerender(<Fruit />)
  expect(document.activeElement).toBe(document.body)
  expect(document.querySelector('[data-highlighted]')).toBe(null)
})

test('an item that goes while it has the focus leaves that to another', async () => {
  const list = (...items: string[]) => <ListboxRoot items={items} />
  const { rerender } = render(list('Apple', 'Banana', 'Cherry'))
  await userEvent.keyboard('{Tab}{ArrowDown}')
  rerender(list('Apple', 'Cherry'))
  await expect.element(option('Apple')).toHaveFocus()
  rerender(list())
  await expect.element(page.getByRole('listbox')).toHaveFocus()
  rerender(list('Date'))
  await expect.element(option('Date')).toHaveFocus()
})

test('a text field in an item keeps its keys', async () => {
  render(
    <ListboxRoot>
      <ListboxItem value="a">
        <input aria-label="Name" />
      </ListboxItem>
      <ListboxItem value="b">Banana</ListboxItem>
    </ListboxRoot>,
  )
  const name = page.getByLabelText('Name')
  await userEvent.click(name)
  await userEvent.keyboard('b c')
  await expect.element(name).toHaveValue('b c')
})

test('keys bring their item into view also where only the page around the list scrolls', async () => {
  const { host } = render(<Fruit />)
  host.style.cssText = 'height: 1.5em; overflow: auto'
  await userEvent.keyboard('{Tab}{End}')
  const shown = () =>
    host.getBoundingClientRect().bottom - option('Elderberry').element().getBoundingClientRect().bottom
  expect(shown()).toBeCloseTo(0, 0)
})

test('with virtual focus the list keeps the focus and points at an item', async () => {
  render(<Fruit virtualFocus activation="manual" />)
  const list = page.getByRole('listbox')
  await userEvent.keyboard('{Tab}{ArrowDown}')
  await expect.element(list).toHaveFocus()
  await expect.element(list).toHaveAttribute('aria-activedescendant', option('Banana').element().id)
  await userEvent.click(option('Cherry'))
  await expect.element(list).toHaveFocus()
  await expect.element(option('Cherry')).toHaveAttribute('data-highlighted')
  expect(selected()).toEqual(['Cherry'])
})

test('a form gets the value, hears of changes and resets it', async () => {
  const events: string[] = []
  const { host } = render(
    <form onInput={() => events.push('input')}>
      <label>
        Fruit <Fruit name="fruit" defaultValue="Apple" required />
      </label>
      <Fruit name="basket" multiple />
      <Fruit name="fixed" value="Date" />
    </form>,
  )
  const form = host.querySelector('form') as HTMLFormElement
  await expect.element(page.getByRole('listbox', { name: 'Fruit' })).toBeVisible()
  await userEvent.click(option('Banana').nth(0))
  await userEvent.click(option('Banana').nth(1))
  await userEvent.click(option('Cherry').nth(1))
  await userEvent.click(option('Cherry').nth(2))
  expect(events).toHaveLength(4)
  expect([...new FormData(form)]).toEqual([
    ['fruit', 'Banana'],
    ['basket', 'Banana'],
    ['basket', 'Cherry'],
    ['fixed', 'Date'],
  ])
  form.reset()
  await nextTask()
  expect(selected()).toEqual(['Apple', 'Date'])
  expect(events).toHaveLength(4)
})

test('the page moves the highlight only where the person is, and selects what it likes', async () => {
  const controller = createController<ApiOf<typeof listbox>>()
  render(<Fruit multiple controller={controller} />)
  expect(controller.highlight('Date')).toBe(false)
  expect([controller.highlight('Banana'), controller.highlight('Cherry')]).toEqual([true, true])
  expect([controller.getHighlighted(), document.activeElement]).toEqual([null, document.body])
  await userEvent.keyboard('{Tab}')
  expect(focused()).toBe('Cherry')
  expect(controller.highlight('Apple')).toBe(true)
  expect(focused()).toBe('Apple')
  expect([controller.selectAll(), controller.selectAll()]).toEqual([true, false])
  await expect.poll(selected).toEqual(['Apple', 'Banana', 'Cherry', 'Elderberry'])
})

test('values of any kind are told apart by their keys, and one becomes several', async () => {
  type Size = { readonly id: number; readonly name: string }
  const sizes = [1, 2, 3].map(id => ({ value: { id, name: `Size ${id}` }, label: `Size ${id}` }))
  const Sizes = ({ multiple }: { multiple: boolean }) => {
    const [size, setSize] = useState<Size | null>({ id: 2, name: 'Another' })
    return multiple ? (
      <ListboxRoot<Size> multiple items={sizes} />
    ) : (
      <ListboxRoot value={size} onValueChange={setSize} items={sizes} />
    )
  }
  const { rerender } = render(<Sizes multiple={false} />)
  expect(selected()).toEqual(['Size 2'])
  await userEvent.click(option('Size 3'))
  expect(selected()).toEqual(['Size 3'])
  rerender(<Sizes multiple />)
  await userEvent.click(option('Size 1'))
  expect(selected()).toEqual(['Size 1', 'Size 3'])
})
