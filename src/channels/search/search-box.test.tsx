import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { PanelHeader } from '#design/frame/panel-header.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { SearchBox } from './search-box.tsx'

const field = page.getByRole('combobox', { name: 'Search messages' })
const options = () =>
  Array.from(document.querySelectorAll('[role=option]'), option => option.getAttribute('data-value'))

function openBox(given: Partial<Parameters<typeof SearchBox>[0]> = {}) {
  const onSearch = vi.fn<(text: string) => void>()
  const box = (props: Partial<Parameters<typeof SearchBox>[0]>) => (
    <SearchBox placeholder="Search" open={false} people={['rosa', 'Ana B']} onSearch={onSearch} {...given} {...props} />
  )
  const { rerender } = render(box({}))
  return { searched: () => onSearch.mock.calls.map(([text]) => text), show: (props: object) => rerender(box(props)) }
}

test('filters are picked with the keys, and their values follow at once', async () => {
  const { searched } = openBox()
  await userEvent.keyboard('{Control>}f{/Control}')
  await expect.element(field).toHaveFocus()
  await expect.poll(options).toHaveLength(7)
  await userEvent.keyboard('launch a{Enter}')
  await expect.element(field).toHaveValue('launch after:')
  await expect.poll(options).toHaveLength(3)
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(field).toHaveValue('launch after:yesterday ')
  await userEvent.keyboard('from:{Enter}')
  await expect.element(field).toHaveValue('launch after:yesterday from:rosa ')
  await userEvent.keyboard('{Enter}')
  expect(searched()).toEqual(['launch after:yesterday from:rosa'])
})

test('words that end like a filter are searched as they are, unless it was chosen', async () => {
  const { searched } = openBox()
  await userEvent.click(field)
  await userEvent.keyboard('any signal in{Enter}')
  expect(searched()).toEqual(['any signal in'])
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(field).toHaveValue('any signal in:')
  await userEvent.keyboard('{Control>}a{/Control}sign in{Enter}')
  expect(searched()).toEqual(['any signal in', 'sign in'])
})

test('earlier searches come back with the arrow keys, each once', async () => {
  const { searched } = openBox()
  await userEvent.click(field)
  for (const text of ['one', 'two', 'two']) {
    await userEvent.keyboard(`{Control>}a{/Control}${text}{Enter}`)
  }
  expect(searched()).toEqual(['one', 'two', 'two'])
  await userEvent.keyboard('{Control>}a{/Control}zz{ArrowUp}{ArrowUp}')
  await expect.element(field).toHaveValue('one')
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  await expect.element(field).toHaveValue('zz')
})

test('the field is emptied by Escape, by its button and with the results', async () => {
  const { show } = openBox()
  await userEvent.click(field)
  await userEvent.keyboard('f{Escape}')
  await expect.element(field).toHaveValue('')
  await expect.element(field).not.toHaveFocus()
  await userEvent.click(field)
  await userEvent.keyboard('one')
  await userEvent.click(page.getByRole('button', { name: 'Clear search' }))
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('one{Enter}')
  show({ open: true })
  await expect.element(field).toHaveValue('one')
  await userEvent.tab()
  await expect.element(page.getByRole('button', { name: 'Clear search' })).toHaveFocus()
  show({ open: false })
  await expect.element(field).toHaveValue('')
})

test('a box that comes after its shortcut has the focus', async () => {
  await userEvent.keyboard('{Control>}f{/Control}')
  openBox()
  await expect.element(page.getByRole('combobox', { name: 'Search messages' })).toHaveFocus()
  await userEvent.keyboard('{Escape}')
})

test('in a narrow header the keys open the field', async () => {
  render(
    <PanelHeader style={{ width: 400 }}>
      <SearchBox placeholder="Search" open={false} onSearch={() => {}} />
    </PanelHeader>,
  )
  expect(field.query()).toBeNull()
  // Before the next letter can come.
  page
    .getByRole('button', { name: 'Search messages' })
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }))
  expect(document.activeElement).toBe(field.element())
  await userEvent.keyboard('{Escape}')
  await userEvent.keyboard('{Control>}f{/Control}')
  await expect.element(field).toHaveFocus()
})

test('in a narrow header the button brings hidden results back', async () => {
  const onReopen = vi.fn()
  const { show } = openBox({ away: true, onReopen })
  const button = page.getByRole('button', { name: 'Search messages', includeHidden: true })
  button.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  expect(onReopen).toHaveBeenCalledOnce()
  show({ away: false })
  button.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  expect(onReopen).toHaveBeenCalledOnce()
})
