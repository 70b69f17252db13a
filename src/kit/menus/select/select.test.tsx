import { Activity, Fragment, type ReactNode, useState } from 'react'
import { createPortal } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { enclosingField } from '#kit/controls/field/testing/enclosing-field.ts'
import { FieldContext } from '#kit/controls/field/use-field-control.tsx'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { SelectApi } from './select-api.ts'
import {
  SelectClear,
  SelectContent,
  SelectEmpty,
  SelectInput,
  SelectItem,
  SelectItemText,
  SelectList,
  SelectRoot,
  SelectScrollDownArrow,
  type SelectRootProps,
  SelectTrigger,
  SelectValue,
} from './select-parts.tsx'

const FRUIT = ['Apple', 'Banana', 'Blueberry', 'Cherry']
const trigger = page.getByRole('combobox', { name: 'Fruit' })
const list = page.getByRole('listbox')
const option = (name: string) => page.getByRole('option', { name, exact: true })
const options = () =>
  list
    .getByRole('option')
    .elements()
    .map(element => element.textContent)
const nextTask = () => new Promise(resolve => setTimeout(resolve))

const fruitItems = FRUIT.map(fruit => (
  <SelectItem key={fruit} value={fruit} disabled={fruit === 'Cherry'}>
    {fruit}
  </SelectItem>
))
function Fruit({ children, ...props }: SelectRootProps) {
  return (
    <SelectRoot placeholder="Choose" {...props}>
      <SelectTrigger aria-label="Fruit" />
      <SelectContent>{fruitItems}</SelectContent>
      {children}
    </SelectRoot>
  )
}

test('a long list scrolls while the pointer rests on its arrow, also when it was prepared before it opened', async () => {
  render(
    <SelectRoot>
      <SelectTrigger aria-label="Fruit" />
      <SelectContent style={{ height: 60, overflow: 'auto' }}>
        {fruitItems}
        <SelectScrollDownArrow data-testid="arrow" style={{ position: 'sticky', bottom: 0, height: 20 }} />
      </SelectContent>
    </SelectRoot>,
  )
  await userEvent.hover(trigger)
  await nextTask()
  await userEvent.click(trigger)
  await userEvent.hover(page.getByTestId('arrow'))
  await expect.poll(() => list.element().scrollTop).toBeGreaterThan(0)
})

test('opens at the selected item, and closes with the one that is pressed', async () => {
  const seen: unknown[] = []
  render(
    <Fruit
      defaultValue="Banana"
      onValueChange={(value, { reason, source }) => seen.push([value, reason, source])}
      onOpenChange={(open, { reason }) => seen.push([open, reason])}
    />,
  )
  await userEvent.click(trigger)
  await expect.element(option('Banana')).toHaveFocus()
  await expect.element(list).toHaveAccessibleName('Fruit')
  await userEvent.click(option('Apple'))
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(trigger).toHaveTextContent('Apple')
  await expect.element(trigger).toHaveFocus()
  expect(seen).toEqual([
    [true, 'trigger-press'],
    ['Apple', 'item-press', 'mouse'],
    [false, 'item-press'],
  ])
})

test('typing highlights while the list is open, and selects while it is closed', async () => {
  render(<Fruit />)
  await userEvent.keyboard('{Tab}{ArrowDown}')
  await expect.element(option('Apple')).toHaveFocus()
  await userEvent.keyboard('b')
  await expect.element(option('Banana')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(trigger).toHaveFocus()
  await expect.element(trigger).toHaveTextContent('Choose')
  await userEvent.keyboard('b')
  await expect.element(trigger).toHaveTextContent('Banana')
  await userEvent.keyboard('b')
  await expect.element(trigger).toHaveTextContent('Blueberry')
  await expect.element(list).not.toBeInTheDocument()
})

test.each([
  ['{ArrowDown}', 'Apple'],
  ['{End}', 'Blueberry'],
  ['{Enter}{ArrowUp}', 'Blueberry'],
])('%s highlights %s', async (keys, name) => {
  render(<Fruit />)
  for (const key of ['{Tab}', ...keys.split(/(?<=})/)]) {
    await userEvent.keyboard(key)
    if (key !== '{Tab}') await expect.element(list).toContainElement(document.activeElement as HTMLElement)
  }
  await expect.element(option(name)).toHaveFocus()
})

function InShadow({ children }: { readonly children: ReactNode }) {
  const [root, setRoot] = useState<ShadowRoot>()
  const attach = (host: HTMLElement | null) => {
    if (host) setRoot(host.shadowRoot ?? host.attachShadow({ mode: 'open' }))
  }
  return <div ref={attach}>{root && createPortal(children, root)}</div>
}

test('a held key opens the list, and another one chooses', async () => {
  render(<Fruit />)
  await userEvent.keyboard('{Tab}{Enter>5/}')
  await expect.element(option('Apple')).toHaveFocus()
  await userEvent.keyboard('{Enter>5/}')
  await expect.element(trigger).toHaveTextContent('Apple')
  await expect.element(list).not.toBeInTheDocument()
})

test.each([
  ['the page', Fragment],
  ['a shadow root', InShadow],
])('in %s one press goes from the trigger to an item', async (_, Place) => {
  render(
    <Place>
      <Fruit />
    </Place>,
  )
  await expect.element(trigger).toBeVisible()
  const start = centerOf(trigger.element())
  await mouse.down(start)
  await expect.element(option('Banana')).toBeVisible()
  await mouse.drag(centerOf(option('Banana').element()))
  await mouse.up(centerOf(option('Banana').element()))
  await expect.element(trigger).toHaveTextContent('Banana')
  await expect.element(list).not.toBeInTheDocument()
  await mouse.click(start)
  await expect.element(list).toBeVisible()
  await mouse.click(start)
  await expect.element(list).not.toBeInTheDocument()
})

test('a press that the browser takes for something else leaves the next one alone', async () => {
  render(<Fruit />)
  for (const type of ['pointerdown', 'pointercancel']) {
    trigger.element().dispatchEvent(new PointerEvent(type, { bubbles: true }))
  }
  await userEvent.keyboard('{Escape}{Enter}')
  await expect.element(list).toBeVisible()
})

test('several are chosen one after the other, and shown as one text', async () => {
  render(
    <SelectRoot multiple defaultValue={['Apple']}>
      <SelectTrigger aria-label="Fruit">
        <SelectValue maxLabels={1} />
      </SelectTrigger>
      <SelectContent>{fruitItems}</SelectContent>
      <SelectClear>Clear</SelectClear>
    </SelectRoot>,
  )
  await userEvent.click(trigger)
  await userEvent.click(option('Banana'))
  await userEvent.click(option('Blueberry'))
  await expect.element(trigger).toHaveTextContent('Apple and 2 more')
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}')
  await expect.element(list).not.toBeInTheDocument()
  await userEvent.click(page.getByRole('button', { name: 'Clear' }))
  await expect.element(trigger).toHaveTextContent('')
  await expect.element(page.getByRole('button', { name: 'Clear' })).not.toBeInTheDocument()
})

test('shows the label of its value before its list was ever open', async () => {
  const Items = () => (
    <SelectItem value="de">
      Deutsch <i aria-hidden>de</i>
    </SelectItem>
  )
  render(
    <>
      <SelectRoot defaultValue="fr">
        <SelectTrigger aria-label="Fruit" />
        <SelectContent>
          <SelectItem value="fr">
            Français <i aria-hidden>fr</i>
          </SelectItem>
        </SelectContent>
      </SelectRoot>
      <SelectRoot defaultValue="de">
        <SelectTrigger aria-label="Hidden" />
        <SelectContent>
          <Items />
        </SelectContent>
      </SelectRoot>
    </>,
  )
  expect(trigger.element().textContent).toBe('Français')
  await expect.element(page.getByRole('combobox', { name: 'Hidden' })).toHaveTextContent('Deutsch')
})

test('shows the new label of its value when the item is renamed', async () => {
  const Page = ({ name }: { readonly name: string }) => (
    <SelectRoot defaultValue="1">
      <SelectTrigger aria-label="Fruit" />
      <SelectContent>
        <SelectItem value="1">{name}</SelectItem>
      </SelectContent>
    </SelectRoot>
  )
  const { rerender } = render(<Page name="Apple" />)
  await userEvent.click(trigger)
  await userEvent.click(option('Apple'))
  rerender(<Page name="Apples" />)
  await expect.element(trigger).toHaveTextContent('Apples')
})

test('data gets a list of its own unless the page has one', async () => {
  const items = [{ type: 'group', label: 'Fruit', items: FRUIT } as const, { value: 'none', label: 'None' }]
  const Own = () => <SelectContent>{fruitItems}</SelectContent>
  const Page = ({ own }: { readonly own: boolean }) => (
    <SelectRoot items={items} defaultValue="none">
      <SelectTrigger aria-label="Fruit" />
      {own && <Own />}
    </SelectRoot>
  )
  const { rerender } = render(<Page own={false} />)
  expect(trigger.element().textContent).toBe('None')
  await userEvent.click(trigger)
  expect(options()).toEqual([...FRUIT, 'None'])
  await expect.element(page.getByRole('group', { name: 'Fruit' })).toBeVisible()
  rerender(<Page own />)
  await expect.poll(options).toEqual(FRUIT)
})

test('a page that hides an open select still has its content', async () => {
  const select = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <SelectRoot items={FRUIT} defaultOpen>
        <SelectContent />
      </SelectRoot>
    </Activity>
  )
  const { host, rerender } = render(select('visible'))
  rerender(select('hidden'))
  // What is hidden renders when there is time.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(host.querySelectorAll('[role=listbox]')).toHaveLength(1)
})

test('a search field filters the list, forgets its text when that closes, and opens it for what is typed', async () => {
  render(
    <SelectRoot>
      <SelectTrigger aria-label="Fruit" />
      <SelectContent>
        <SelectInput aria-label="Search" />
        <SelectList>
          {FRUIT.map(fruit => (
            <SelectItem key={fruit} value={fruit}>
              <SelectItemText text={fruit} write />
            </SelectItem>
          ))}
        </SelectList>
        <SelectEmpty>{({ empty }) => empty && 'Nothing'}</SelectEmpty>
      </SelectContent>
    </SelectRoot>,
  )
  const search = page.getByRole('combobox', { name: 'Search' })
  await userEvent.click(trigger)
  await expect.element(search).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}er')
  await expect.poll(options).toEqual(['Blueberry', 'Cherry'])
  await expect.element(search).toHaveAttribute('aria-activedescendant', option('Blueberry').element().id)
  expect(option('Cherry').element().innerHTML).toContain('Ch<mark>er</mark>ry')
  await userEvent.keyboard('x')
  await expect.element(page.getByText('Nothing')).toBeVisible()
  await userEvent.keyboard('{Backspace}{ArrowDown}{Enter}')
  await expect.element(trigger).toHaveTextContent('Cherry')
  await userEvent.click(trigger)
  await expect.element(search).toHaveValue('')
  expect(options()).toEqual(FRUIT)
  await userEvent.keyboard('{Escape}')
  await expect.element(trigger).toHaveFocus()
  await userEvent.keyboard('ban')
  await expect.element(search).toHaveValue('ban')
  await expect.element(trigger).toHaveTextContent('Cherry')
})

test('takes part in forms', async () => {
  const Form = ({ disabled }: { readonly disabled: boolean }) => (
    <form>
      <fieldset disabled={disabled}>
        <Fruit name="fruit" defaultValue="Apple" />
      </fieldset>
    </form>
  )
  const { host, rerender } = render(<Form disabled={false} />)
  const form = host.querySelector('form') as HTMLFormElement
  await userEvent.keyboard('{Tab}b')
  await expect.poll(() => [...new FormData(form)]).toEqual([['fruit', 'Banana']])
  form.reset()
  await nextTask()
  await expect.element(trigger).toHaveTextContent('Apple')
  rerender(<Form disabled />)
  await expect.element(trigger).toBeDisabled()
  await userEvent.click(trigger, { force: true })
  await expect.element(list).not.toBeInTheDocument()
})

test('inside a field it takes the name of the field, its label and whether it is disabled', async () => {
  const { host } = render(
    <FieldContext value={enclosingField({ disabled: true }).field}>
      <span id="label">Fruit</span>
      <SelectRoot defaultValue="Apple">
        <SelectTrigger />
      </SelectRoot>
    </FieldContext>,
  )
  await expect.element(trigger).toBeDisabled()
  expect(host.querySelector('textarea')?.name).toBe('field')
})

test('a press beside the trigger focuses it', async () => {
  render(<Fruit style={{ padding: 20 }} data-testid="root" />)
  await userEvent.click(page.getByTestId('root'), { position: { x: 5, y: 5 } })
  await expect.element(trigger).toHaveFocus()
})

test('a trigger elsewhere belongs to the select by its controller, and is a plain button without one', async () => {
  const controller = createController<SelectApi>()
  render(
    <>
      <SelectTrigger aria-label="Lonely" className={({ placeholder }) => (placeholder ? 'empty' : '')} />
      <SelectTrigger aria-label="Fruit" controller={controller} />
      <SelectRoot controller={controller} defaultValue="Banana">
        <SelectContent>{fruitItems}</SelectContent>
      </SelectRoot>
    </>,
  )
  await expect.element(page.getByRole('button', { name: 'Lonely' })).toHaveClass('empty')
  await userEvent.click(trigger)
  await expect.element(option('Banana')).toHaveFocus()
  expect(controller.setValue('Apple')).toBe(true)
  await expect.element(trigger).toHaveTextContent('Apple')
})

test('moving through the list renders none of its items', async () => {
  const onRender = vi.fn(() => undefined)
  render(
    <SelectRoot defaultOpen>
      <SelectTrigger aria-label="Fruit" />
      <SelectContent>
        {FRUIT.map(fruit => (
          <SelectItem key={fruit} value={fruit} className={onRender}>
            {fruit}
          </SelectItem>
        ))}
      </SelectContent>
    </SelectRoot>,
  )
  await nextTask()
  await userEvent.hover(option('Apple'))
  onRender.mockClear()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  await expect.element(option('Blueberry')).toHaveAttribute('data-highlighted')
  expect(onRender).not.toHaveBeenCalled()
})
