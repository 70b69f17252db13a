import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { isSearching } from '#src/host/arrival.ts'
import { render } from '#src/lib/testing/render.tsx'
import * as finderExamples from './finder.examples.tsx'
import { ForwardPicker } from './forward-picker.tsx'
import { QuickSwitcherDialog } from './quick-switcher-dialog.tsx'

test('everybody can use it in each of its states', () => checkExamples(finderExamples))

const channel = (name: string, server = 'Shore') => ({ id: name, name, server })
const person = (name: string) => ({ id: name, member: { name } })
const none = { dms: [], text: [], voice: [], servers: [], people: [], onGo: vi.fn(), onClose: vi.fn() }
const optionCount = () => page.getByRole('option').elements().length

test('a few letters lead to the best match', async () => {
  const order: unknown[] = []
  const lists = {
    ...none,
    dms: [person('Designer')],
    text: [channel('general', 'Design'), channel('design')],
    voice: [channel('design talk')],
  }
  render(<QuickSwitcherDialog {...lists} onGo={target => order.push(target)} onClose={() => order.push('closed')} />)
  await userEvent.keyboard('#design')
  await expect.poll(optionCount).toBe(2)
  await expect.element(page.getByRole('option', { selected: true })).toHaveTextContent(/^design/)
  await userEvent.keyboard('{Enter}')
  expect(order).toEqual(['closed', { kind: 'channel', id: 'design' }])
})

test('the keys that open it close it, too, and then nobody is searching any more', async () => {
  const onClose = vi.fn()
  render(<QuickSwitcherDialog {...none} onClose={onClose} />)
  await userEvent.keyboard('{Control>}k{/Control}')
  expect(onClose).toHaveBeenCalledOnce()
  expect(isSearching()).toBe(false)
})

test('actions open pages, which Backspace leaves', async () => {
  const onRun = vi.fn()
  const theme = { id: 'theme', label: 'Theme', items: [{ id: 'dark', label: 'Dark', onRun }] }
  render(<QuickSwitcherDialog {...none} actions={[theme]} />)
  await userEvent.keyboard('>th{Enter}')
  await expect.element(page.getByRole('combobox', { name: 'Theme' })).toHaveValue('')
  await userEvent.keyboard('{Backspace}')
  await expect.element(page.getByRole('combobox', { name: 'Where would you like to go?' })).toBeVisible()
  await userEvent.keyboard('{Backspace}{Enter}da{Enter}')
  expect(onRun).toHaveBeenCalledOnce()
})

test('what couldn’t be read isn’t said to be missing', async () => {
  const onRetry = vi.fn()
  const { rerender } = render(<QuickSwitcherDialog {...none} loading />)
  await userEvent.keyboard('ana')
  expect(page.getByText('Nothing by that name.').elements()).toEqual([])
  rerender(<QuickSwitcherDialog {...none} failed="people" onRetry={onRetry} />)
  await expect.element(page.getByText("Couldn't load people.")).toBeVisible()
  expect(page.getByText('Nothing by that name.').elements()).toEqual([])
  await userEvent.click(page.getByRole('button', { name: 'Try again' }))
  expect(onRetry).toHaveBeenCalledOnce()
})

test('the entry under the pointer stays where it is while others come', async () => {
  const text = Array.from({ length: 40 }, (_, index) => channel(`channel-${index}`))
  const show = (channels: typeof text) => <QuickSwitcherDialog {...none} text={channels} />
  const { rerender } = render(show(text))
  const option = page.getByRole('option', { name: /^channel-12 / })
  option.element().scrollIntoView({ block: 'center' })
  await userEvent.hover(option)
  const top = () => Math.round(option.element().getBoundingClientRect().top)
  const before = top()
  rerender(show([channel('new-1'), channel('new-2'), ...text]))
  expect(top()).toBe(before)
})

test('a message is forwarded to a place by its name', async () => {
  const onPick = vi.fn()
  render(
    <ForwardPicker
      dms={[{ ...person('Ana'), label: 'your chat' }]}
      channels={[channel('general')]}
      onPick={onPick}
      onClose={vi.fn()}
    />,
  )
  await userEvent.click(page.getByRole('option', { name: 'Ana' }))
  await userEvent.click(page.getByRole('option', { name: /general/ }))
  expect(onPick.mock.calls).toEqual([
    ['Ana', 'your chat'],
    ['general', '#general'],
  ])
})
