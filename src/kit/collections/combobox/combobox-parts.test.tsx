import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, finger } from '#kit/behaviours/testing/pointer.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { ComboboxApi } from './combobox-api.ts'
import {
  ComboboxClear,
  ComboboxContent,
  ComboboxEmpty,
  ComboboxGroup,
  ComboboxGroupLabel,
  ComboboxInput,
  ComboboxItem,
  ComboboxItemIndicator,
  ComboboxItemText,
  ComboboxLabel,
  ComboboxList,
  ComboboxRoot,
  ComboboxTrigger,
  ComboboxValue,
} from './combobox-parts.tsx'

const FRUIT = ['Apple', 'Banana', 'Cherry']
const field = page.getByRole('combobox')
const list = page.getByRole('listbox')
const option = (name: string) => page.getByRole('option', { name, exact: true })
const options = () => Array.from(document.querySelectorAll('[role=option]'), item => item.textContent)
const button = (name: string) => page.getByRole('button', { name, exact: true })
const fruitItems = FRUIT.map(fruit => (
  <ComboboxItem key={fruit} value={fruit}>
    {fruit}
  </ComboboxItem>
))

test('a press on the field opens the list, one on its label neither opens nor closes it', async () => {
  render(
    <ComboboxRoot items={FRUIT}>
      <ComboboxLabel>Fruit</ComboboxLabel>
      <ComboboxInput />
    </ComboboxRoot>,
  )
  await userEvent.click(page.getByText('Fruit'))
  await expect.element(field).toHaveFocus()
  expect(list.query()).toBe(null)
  await userEvent.click(field)
  await expect.element(list).toHaveAccessibleName('Fruit')
  await expect.element(field).toHaveAttribute('aria-controls', list.element().id)
  await userEvent.click(page.getByText('Fruit'))
  await expect.element(field).toHaveFocus()
  expect(list.query()).not.toBe(null)
})

test('what a blank field offers may still come while the list is open', async () => {
  const combobox = (recent: readonly string[]) => (
    <ComboboxRoot items={FRUIT} emptyItems={recent}>
      <ComboboxInput />
    </ComboboxRoot>
  )
  const { rerender } = render(combobox([]))
  await userEvent.click(field)
  expect(options()).toEqual([])
  rerender(combobox(['Cherry']))
  await expect.poll(options).toEqual(['Cherry'])
})

test('the list stays while the focus is in the combobox or in another window, and goes with it', async () => {
  render(
    <>
      <ComboboxRoot defaultValue="Apple">
        <ComboboxInput aria-label="Fruit" />
        <ComboboxClear>Clear</ComboboxClear>
        <ComboboxTrigger>Open</ComboboxTrigger>
        <ComboboxContent>
          {fruitItems}
          <input aria-label="Inside" />
        </ComboboxContent>
      </ComboboxRoot>
      <button type="button">Next</button>
    </>,
  )
  expect(button('Open').element().tabIndex).toBe(-1)
  await userEvent.click(button('Open'))
  await expect.element(field).toHaveFocus()
  await userEvent.click(page.getByLabelText('Inside'))
  await expect.element(page.getByLabelText('Inside')).toHaveFocus()
  await expect.element(list).toBeVisible()
  await userEvent.click(button('Clear'))
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveValue('')
  expect(button('Clear').query()).toBe(null)
  await expect.element(list).toBeVisible()
  window.dispatchEvent(new Event('blur'))
  await expect.element(field).toHaveAttribute('aria-expanded', 'true')
  await userEvent.keyboard('{Tab}')
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(button('Next')).toHaveFocus()
})

test('data gets a list of its own unless the page has one, and an empty text shows only with nothing else', async () => {
  const Own = () => (
    <ComboboxContent>
      <ComboboxList>
        <ComboboxGroup>
          <ComboboxGroupLabel>Own</ComboboxGroupLabel>
          {fruitItems}
        </ComboboxGroup>
      </ComboboxList>
      <ComboboxEmpty>Nothing</ComboboxEmpty>
    </ComboboxContent>
  )
  const Page = ({ own }: { readonly own: boolean }) => (
    <ComboboxRoot
      items={[
        { type: 'group', label: 'Fruit', items: FRUIT },
        { value: 'none', label: 'None' },
      ]}
    >
      <ComboboxInput />
      {own && <Own />}
    </ComboboxRoot>
  )
  const { rerender } = render(<Page own={false} />)
  await userEvent.click(field)
  await expect.element(page.getByRole('group', { name: 'Fruit' })).toBeVisible()
  await expect.element(option('None')).toBeVisible()
  rerender(<Page own />)
  await expect.element(page.getByRole('group', { name: 'Own' })).toBeVisible()
  expect(page.getByText('Nothing').query()).toBe(null)
  await userEvent.keyboard('xyz')
  await expect.element(page.getByText('Nothing')).toBeVisible()
})

test('shows the label of its value before its list was ever open', async () => {
  const Items = () => <ComboboxItem value="de">Deutsch</ComboboxItem>
  render(
    <>
      <ComboboxRoot defaultValue="fr">
        <ComboboxInput aria-label="Children" />
        <ComboboxContent>
          <ComboboxItem value="fr">
            <ComboboxItemIndicator>x</ComboboxItemIndicator>
            Français
          </ComboboxItem>
        </ComboboxContent>
      </ComboboxRoot>
      <ComboboxRoot defaultValue="de">
        <ComboboxInput aria-label="Hidden" />
        <ComboboxContent>
          <Items />
        </ComboboxContent>
      </ComboboxRoot>
    </>,
  )
  expect(page.getByLabelText('Children').element()).toHaveProperty('value', 'Français')
  await expect.element(page.getByRole('combobox', { name: 'Hidden' })).toHaveValue('Deutsch')
})

test('a field inside the popup is found from its button, and gives the focus back to it', async () => {
  const controller = createController<ComboboxApi>()
  render(
    <ComboboxRoot controller={controller} multiple defaultValue={['Cherry']} autoHighlight="always">
      <ComboboxTrigger>
        <ComboboxValue>{({ label }) => label}</ComboboxValue>
      </ComboboxTrigger>
      <ComboboxContent>
        <ComboboxInput aria-label="Search" />
        <ComboboxList>
          {FRUIT.map(fruit => (
            <ComboboxItem key={fruit} value={fruit}>
              <ComboboxItemText text={fruit} write />
            </ComboboxItem>
          ))}
        </ComboboxList>
      </ComboboxContent>
    </ComboboxRoot>,
  )
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(field).toHaveFocus()
  await expect.element(option('Cherry')).toHaveAttribute('data-highlighted')
  button('Cherry').element().focus()
  controller.focus()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('an')
  await expect.poll(() => option('Banana').element().innerHTML).toContain('B<mark>an</mark>ana')
  await userEvent.keyboard('{Enter}{Escape}')
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(button('Cherry, Banana')).toHaveFocus()
})

test('a screen reader that opens the list gets the real focus there, until it types', async () => {
  // For Enter in a form the browser clicks a button without a pointer, as a screen reader does.
  render(
    <form onSubmit={event => event.preventDefault()}>
      <input />
      <ComboboxRoot defaultValue="Banana">
        <ComboboxInput aria-label="Fruit" />
        <ComboboxTrigger render={<button type="submit" />}>Open</ComboboxTrigger>
        <ComboboxContent>{fruitItems}</ComboboxContent>
      </ComboboxRoot>
    </form>,
  )
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(option('Banana')).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(option('Cherry')).toHaveFocus()
  await userEvent.keyboard('x')
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveValue('Bananax')
})

test('as a sheet it has the field at its top, where a finger can leave it alone', async () => {
  render(
    <ComboboxRoot items={FRUIT} presentation="sheet">
      <ComboboxInput aria-label="Fruit" />
      <ComboboxTrigger>Open</ComboboxTrigger>
    </ComboboxRoot>,
  )
  const isInSheet = () => field.element().closest('[data-slot=combobox-content]') !== null
  await userEvent.click(field)
  await expect.poll(isInSheet).toBe(true)
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('ban{ArrowDown}{Enter}')
  await expect.poll(isInSheet).toBe(false)
  await expect.element(field).toHaveValue('Banana')
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.poll(isInSheet).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.poll(isInSheet).toBe(false)
  await expect.element(field).toHaveFocus()
  field.element().blur()
  await finger.tap(centerOf(field.element()))
  await expect.poll(isInSheet).toBe(true)
  await expect.poll(() => document.activeElement?.getAttribute('data-slot')).toBe('combobox-content')
})

test('neither moving through the list nor typing renders items that are there', async () => {
  const onRender = vi.fn(() => undefined)
  render(
    <ComboboxRoot>
      <ComboboxInput />
      <ComboboxContent>
        {FRUIT.map(fruit => (
          <ComboboxItem key={fruit} value={fruit} className={onRender}>
            {fruit}
          </ComboboxItem>
        ))}
      </ComboboxContent>
    </ComboboxRoot>,
  )
  await userEvent.click(field)
  await expect.element(option('Cherry')).toBeVisible()
  onRender.mockClear()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  await expect.element(option('Banana')).toHaveAttribute('data-highlighted')
  await userEvent.keyboard('an')
  await expect.element(option('Cherry')).not.toBeInTheDocument()
  expect(onRender).not.toHaveBeenCalled()
})

test('the list keeps its items while it disappears', async () => {
  render(
    <>
      <style>{'[data-closed] { opacity: 0; transition: opacity 0.2s }'}</style>
      <ComboboxRoot items={FRUIT}>
        <ComboboxInput />
      </ComboboxRoot>
    </>,
  )
  const seen = new Set<string>()
  const observer = new MutationObserver(() => seen.add(options().join()))
  observer.observe(document.body, { subtree: true, childList: true })
  await userEvent.click(field)
  await userEvent.keyboard('an')
  await expect.poll(options).toEqual(['Banana'])
  seen.clear()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(list).not.toBeInTheDocument()
  expect([...seen]).not.toContain(FRUIT.join())
  observer.disconnect()
})
