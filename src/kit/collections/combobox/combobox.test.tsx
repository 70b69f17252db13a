import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { prepareAnnouncers } from '../announcer.ts'
import type { ComboboxApi } from './combobox-api.ts'
import {
  ComboboxContent,
  ComboboxInput,
  ComboboxItem,
  ComboboxRoot,
  type ComboboxRootProps,
  ComboboxTrigger,
} from './combobox-parts.tsx'

const FRUIT = ['Apple', 'Apricot', 'Banana', 'Cherry']
const field = page.getByRole('combobox', { name: 'Fruit' })
const list = page.getByRole('listbox')
const option = (name: string) => page.getByRole('option', { name, exact: true })
const options = () => Array.from(document.querySelectorAll('[role=option]:not([hidden])'), item => item.textContent)
const highlighted = () => {
  const id = field.element().getAttribute('aria-activedescendant')
  return id && document.getElementById(id)?.textContent
}

const Fruit = ({ children, ...props }: ComboboxRootProps) => (
  <ComboboxRoot {...props}>
    <ComboboxInput aria-label="Fruit" />
    <ComboboxTrigger>Open</ComboboxTrigger>
    <ComboboxContent>
      {FRUIT.map(fruit => (
        <ComboboxItem key={fruit} value={fruit}>
          {fruit}
        </ComboboxItem>
      ))}
    </ComboboxContent>
    {children}
  </ComboboxRoot>
)

test('typing filters, and what is chosen becomes value and text', async () => {
  const seen: unknown[] = []
  render(
    <Fruit
      onValueChange={(value, { reason }) => seen.push([value, reason])}
      onOpenChange={(open, { reason }) => seen.push([open, reason])}
    />,
  )
  await userEvent.click(field)
  await expect.poll(options).toEqual(FRUIT)
  await userEvent.keyboard('ap')
  await expect.poll(options).toEqual(['Apple', 'Apricot'])
  expect(highlighted()).toBe(null)
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  expect(highlighted()).toBe('Apricot')
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveValue('Apricot')
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(field).toHaveFocus()
  expect(seen).toEqual([
    [true, 'trigger-press'],
    ['Apricot', 'item-press'],
    [false, 'item-press'],
  ])
})

test('the label of the value filters nothing, and comes back with Escape', async () => {
  render(<Fruit defaultValue="Banana" />)
  await expect.element(field).toHaveValue('Banana')
  await userEvent.keyboard('{Tab}{ArrowDown}')
  await expect.poll(options).toEqual(FRUIT)
  expect(highlighted()).toBe('Apple')
  await userEvent.keyboard('x')
  await expect.element(field).toHaveValue('x')
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('Banana')
  await expect.element(list).not.toBeInTheDocument()
})

test('the value keeps its label when a search takes its item out of the data', async () => {
  const Page = () => {
    const [items, setItems] = useState([{ value: '1', label: 'Ann' }])
    return (
      <ComboboxRoot items={items} value="1" onQueryChange={() => setItems([])}>
        <ComboboxInput aria-label="Fruit" />
      </ComboboxRoot>
    )
  }
  render(<Page />)
  await userEvent.keyboard('{Tab}x{Escape}')
  await expect.element(field).toHaveValue('Ann')
})

test('the label of the value becomes no search when the page refuses one, or takes several values', async () => {
  const controller = createController<ComboboxApi>()
  const refuse: ComboboxRootProps['onQueryChange'] = (_, details) => details.cancel()
  const { rerender } = render(<Fruit defaultValue="Apple" controller={controller} onQueryChange={refuse} />)
  controller.setQuery('ch')
  await userEvent.click(field)
  await expect.poll(options).toEqual(FRUIT)
  rerender(<Fruit multiple controller={controller} />)
  await expect.element(field).toHaveValue('')
  expect(options()).toEqual(FRUIT)
})

test.each([
  { key: '{Escape}', text: 'Banana' },
  { key: '{Tab}', text: '' },
])('emptying the field takes the value away; after $key the text is "$text"', async ({ key, text }) => {
  const seen: unknown[] = []
  render(
    <>
      <Fruit defaultValue="Banana" onValueChange={value => seen.push(value)} />
      <button type="button">Next</button>
    </>,
  )
  await userEvent.keyboard('{Tab}{Control>}a{/Control}{Backspace}')
  expect(seen).toEqual([null])
  await userEvent.keyboard(key)
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(field).toHaveValue(text)
  expect(seen.at(-1)).toBe(text || null)
  if (key === '{Tab}') await expect.element(page.getByText('Next')).toHaveFocus()
})

test('emptying a search that never showed the value leaves the value alone', async () => {
  const onValueChange = vi.fn()
  const Page = () => {
    const [query, setQuery] = useState('')
    return (
      <Fruit
        defaultValue="Apple"
        onValueChange={onValueChange}
        query={query}
        onQueryChange={(text, { reason }) => reason === 'input-change' && setQuery(text)}
      />
    )
  }
  render(<Page />)
  await userEvent.keyboard('{Tab}b')
  await expect.poll(options).toEqual(['Banana'])
  await userEvent.keyboard('{Backspace}')
  await expect.poll(options).toEqual(FRUIT)
  expect(onValueChange).not.toHaveBeenCalled()
})

test.each([
  { how: 'with Enter', keys: 'Kiwi {Enter}' },
  { how: 'by leaving the field', keys: 'Kiwi{Tab}' },
])('typed text becomes the value $how where that is allowed', async ({ keys }) => {
  const seen: unknown[] = []
  render(<Fruit allowCustomValue onValueChange={(value, { reason }) => seen.push([value, reason])} />)
  await userEvent.keyboard(`{Tab}${keys}`)
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(field).toHaveValue('Kiwi')
  expect(seen).toEqual([['Kiwi', 'input-change']])
})

test('editing the label of the value back to what it was keeps the value', async () => {
  const onValueChange = vi.fn()
  render(
    <ComboboxRoot
      items={[{ value: 'fr', label: 'French' }]}
      defaultValue="fr"
      allowCustomValue
      onValueChange={onValueChange}
    >
      <ComboboxInput aria-label="Fruit" />
    </ComboboxRoot>,
  )
  await userEvent.keyboard('{Tab}{End}x{Backspace}{Tab}')
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(field).toHaveValue('French')
  expect(onValueChange).not.toHaveBeenCalled()
})

test('Enter chooses the item that is called like the text, and leaves the form alone while the list is open', async () => {
  const onSubmit = vi.fn((event: React.FormEvent) => event.preventDefault())
  render(
    <form onSubmit={onSubmit}>
      <Fruit name="fruit" />
    </form>,
  )
  await userEvent.keyboard('{Tab}CHERRY{Enter>3/}')
  await expect.element(field).toHaveValue('Cherry')
  expect([...new FormData(document.querySelector('form') as HTMLFormElement)]).toEqual([['fruit', 'Cherry']])
  expect(onSubmit).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  expect(onSubmit).toHaveBeenCalledOnce()
})

test('several values: the list stays open, takes no more than it may, and Backspace takes the last one away', async () => {
  prepareAnnouncers(document)
  const seen: unknown[] = []
  render(<Fruit multiple maxSelected={2} onValueChange={value => seen.push(value)} />)
  await userEvent.keyboard('{Tab}ap{ArrowDown}{Enter>4/}')
  await expect.element(field).toHaveValue('')
  await expect.poll(options).toEqual(FRUIT)
  await userEvent.click(option('Banana'))
  await expect.element(option('Cherry')).toHaveAttribute('aria-disabled', 'true')
  await userEvent.click(option('Cherry'), { force: true })
  expect(seen).toEqual([['Apple'], ['Apple', 'Banana']])
  await userEvent.keyboard('{Backspace}')
  await expect.element(option('Cherry')).not.toHaveAttribute('aria-disabled')
  expect(seen.at(-1)).toEqual(['Apple'])
  await expect.poll(() => document.querySelector('[aria-live=polite]')?.textContent).toBe('Banana removed')
})

test('the best match is highlighted while typing, and a highlight that the person chose stays', async () => {
  const Page = () => {
    const [items, setItems] = useState(FRUIT)
    return (
      <>
        <ComboboxRoot autoHighlight items={items}>
          <ComboboxInput aria-label="Fruit" />
        </ComboboxRoot>
        <button
          type="button"
          onPointerDown={event => event.preventDefault()}
          onPointerMove={() => setItems(['Apple pie', ...FRUIT])}
        />
      </>
    )
  }
  render(<Page />)
  await userEvent.keyboard('{Tab}a')
  await expect.poll(highlighted).toBe('Apple')
  await userEvent.keyboard('{ArrowDown}')
  expect(highlighted()).toBe('Apricot')
  await userEvent.hover(page.getByRole('button'))
  await expect.poll(options).toEqual(['Apple pie', 'Apple', 'Apricot', 'Banana'])
  expect(highlighted()).toBe('Apricot')
  await userEvent.keyboard('p')
  await expect.poll(highlighted).toBe('Apple pie')
})

test('items of the data that the page draws itself hide and come back as the text changes', async () => {
  render(<Fruit items={FRUIT} />)
  await userEvent.keyboard('{Tab}a')
  await expect.poll(options).toEqual(['Apple', 'Apricot', 'Banana'])
  await userEvent.keyboard('p')
  await expect.poll(options).toEqual(['Apple', 'Apricot'])
  await userEvent.keyboard('{Backspace}')
  await expect.poll(options).toEqual(['Apple', 'Apricot', 'Banana'])
  await userEvent.keyboard('{Backspace}')
  await expect.poll(options).toEqual(FRUIT)
})

test('an input method filters only with its finished text, but Korean as it is written', async () => {
  render(
    <ComboboxRoot items={[...FRUIT, '김치']}>
      <ComboboxInput aria-label="Fruit" />
    </ComboboxRoot>,
  )
  const compose = (text: string) => cdp().send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await userEvent.keyboard('{Tab}')
  await compose('ba')
  await expect.element(field).toHaveValue('ba')
  await expect.poll(options).toHaveLength(5)
  await cdp().send('Input.insertText', { text: 'ba' })
  await expect.poll(options).toEqual(['Banana'])
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}')
  await compose('김')
  await expect.poll(options).toEqual(['김치'])
})

test('a page that controls text and value has the last word', async () => {
  const Page = () => {
    const [value, setValue] = useState<string | null>('Apple')
    return (
      <>
        <ComboboxRoot items={FRUIT} value={value} onValueChange={next => next !== 'Cherry' && setValue(next)}>
          <ComboboxInput aria-label="Fruit" />
        </ComboboxRoot>
        <ComboboxRoot items={FRUIT} query="fixed">
          <ComboboxInput aria-label="Fixed" />
        </ComboboxRoot>
        <button type="button" onClick={() => setValue('Apricot')}>
          Set
        </button>
      </>
    )
  }
  render(<Page />)
  const choose = async (name: string) => {
    await userEvent.click(field)
    await userEvent.click(option(name))
  }
  await choose('Banana')
  await expect.element(field).toHaveValue('Banana')
  await choose('Cherry')
  await expect.element(field).toHaveValue('Banana')
  await userEvent.click(page.getByText('Set'))
  await expect.element(field).toHaveValue('Apricot')
  const fixed = page.getByRole('combobox', { name: 'Fixed' })
  await userEvent.click(fixed)
  await userEvent.keyboard('x')
  await expect.element(fixed).toHaveValue('fixed')
})

test('goes back with its form, and can do nothing while that is disabled', async () => {
  const Form = ({ disabled }: { readonly disabled: boolean }) => (
    <form>
      <fieldset disabled={disabled}>
        <Fruit defaultValue="Apple" />
      </fieldset>
    </form>
  )
  const { rerender } = render(<Form disabled={false} />)
  await userEvent.keyboard('{Tab}ban{ArrowDown}{Enter}')
  await expect.element(field).toHaveValue('Banana')
  document.querySelector('form')?.reset()
  await expect.element(field).toHaveValue('Apple')
  rerender(<Form disabled />)
  await expect.element(field).toBeDisabled()
  await userEvent.click(page.getByText('Open'), { force: true })
  expect(list.query()).toBe(null)
})
