import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { toWorkRows } from '../rows/work-rows.ts'
import { ThreadsList } from './threads-list.tsx'
import * as threadsExamples from './threads-list.examples.tsx'

test('everybody can use it in each of its states', () => checkExamples(threadsExamples))

test('a search finds titles and last lines, and hides groups without any', async () => {
  const onOpenChat = vi.fn()
  const at = { url: '/modules/threads/t', updatedAt: 1 }
  const threads = toWorkRows([
    { ...at, id: 'a', title: 'Sort the list', state: 'working' },
    { ...at, id: 'b', title: 'Draw a map', state: 'waiting', waitingOn: 'Waiting on Mara.' },
    { ...at, id: 'c', title: 'Write it down', state: 'done' },
  ])
  render(<ThreadsList threads={threads} onOpenChat={onOpenChat} onOpenProjectChat={() => {}} />)
  const groups = () =>
    page
      .getByRole('list')
      .elements()
      .map(list => list.getAttribute('aria-label'))
  expect(groups()).toEqual(['Working', 'Resolved'])
  await userEvent.type(page.getByRole('searchbox'), ' MARA ')
  await expect.poll(groups).toEqual(['Working'])
  await userEvent.click(page.getByRole('button', { name: 'Open thread Draw a map' }))
  expect(onOpenChat).toHaveBeenCalledWith({ id: 'b', name: 'Draw a map', url: at.url, kind: 'thread' })
  await userEvent.type(page.getByRole('searchbox'), 'x')
  await expect.element(page.getByText('No threads match “MARA x”.')).toBeVisible()
})
