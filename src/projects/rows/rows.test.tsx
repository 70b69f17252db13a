import '#design/sheets.css'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { AppNavigateContext } from '#src/conversation/text/app-navigate-context.ts'
import { render } from '#src/lib/testing/render.tsx'
import { AppOrWebLink } from './app-or-web-link.tsx'
import { ConfirmAction } from './confirm-action.tsx'
import * as rowsExamples from './rows.examples.tsx'
import { SearchField } from './search-field.tsx'
import { ProjectThreadItem, stateIcon } from './thread-item.tsx'
import { toWorkRows } from './work-rows.ts'

test('everybody can use them in each of their states', () => checkExamples(rowsExamples))

test.each([
  ['Waiting on you', 'Failed', 'warning'],
  ['Waiting on you', undefined, 'help'],
  ['Working', 'In review', 'spinner'],
  ['Idle', 'Set aside', 'clock'],
  ['Idle', undefined, 'pause'],
  ['Resolved', undefined, 'checkCircle'],
] as const)('%s with the status %s shows %s', (state, status, name) =>
  expect(stateIcon({ state, status }).name).toBe(name),
)

test('a row opens its thread, and its menu does what is chosen', async () => {
  const chosen = vi.fn()
  const [row] = toWorkRows([{ id: 't1', title: 'Sort it', url: '', updatedAt: 1, state: 'working' }])
  if (!row) throw new Error('No row')
  const actions = ['Rename', 'Stop'].map(label => ({ label, onSelect: () => chosen(label) }))
  render(<ProjectThreadItem thread={row} onOpen={() => chosen('Open')} actions={actions} />)
  await userEvent.click(page.getByRole('button', { name: 'Open thread Sort it' }))
  await userEvent.click(page.getByRole('button', { name: 'More for Sort it' }))
  await userEvent.click(page.getByRole('menuitem', { name: 'Stop' }))
  expect(chosen.mock.calls).toEqual([['Open'], ['Stop']])
})

test('Escape empties the search, and then reaches the screen', async () => {
  const reached = vi.fn()
  function Screen() {
    const [value, setValue] = useState('')
    return (
      <div role="presentation" onKeyDown={({ key }) => reached(key)}>
        <SearchField label="Search threads" value={value} onChange={setValue} />
      </div>
    )
  }
  render(<Screen />)
  const field = page.getByRole('searchbox')
  await userEvent.fill(field, 'one')
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('')
  expect(reached).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  expect(reached).toHaveBeenCalledWith('Escape')
  await userEvent.fill(field, 'two')
  await userEvent.click(page.getByRole('button', { name: 'Clear search' }))
  await expect.element(field).toHaveFocus()
})

test('only addresses that are safe become links', async () => {
  const navigate = vi.fn()
  const links = ['quorvex://channels/s1/c1', 'HTTPS://example.com', 'http://example.com', 'javascript:alert(1)']
  const { host } = render(
    <AppNavigateContext value={navigate}>
      {links.map(href => (
        <AppOrWebLink key={href} href={href}>
          {href}
        </AppOrWebLink>
      ))}
    </AppNavigateContext>,
  )
  expect(Array.from(host.querySelectorAll('a'), link => link.target)).toEqual(['', '_blank'])
  await userEvent.click(page.getByText('quorvex'))
  expect(navigate).toHaveBeenCalledWith('/channels/s1/c1')
})

test('what asks first acts only when it is confirmed', async () => {
  const confirmed = vi.fn()
  render(
    <ConfirmAction label="Remove" title="Remove it?" description="It goes." action="Do it" onConfirm={confirmed} />,
  )
  await userEvent.click(page.getByRole('button', { name: 'Remove' }))
  await userEvent.click(page.getByRole('button', { name: 'Keep it' }))
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
  expect(confirmed).not.toHaveBeenCalled()
  await userEvent.click(page.getByRole('button', { name: 'Remove' }))
  const confirm = page.getByRole('button', { name: 'Do it' })
  await expect.element(confirm).toHaveAttribute('data-agent-confirm', 'Remove it? It goes.')
  await userEvent.click(confirm)
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
  expect(confirmed).toHaveBeenCalledOnce()
})
