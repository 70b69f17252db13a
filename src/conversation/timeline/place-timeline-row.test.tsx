import '#design/sheets.css'
import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import type { Ask } from '#modules/ask/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { AppNavigateContext } from '../text/app-navigate-context.ts'
import * as rowExamples from './place-timeline-row.examples.tsx'
import { PlaceTimelineRow } from './place-timeline-row.tsx'
import { ProjectPlaceContext } from './project-place.ts'
import type { TimelineRecord } from './timeline-record.ts'

test('everybody can use it in each of its states', () => checkExamples(rowExamples))

const at = '2026-05-03T08:00:00.000Z'
const ask: Ask = {
  id: 'a1',
  askedBy: { kind: 'bot', id: 'b1' },
  placeId: 'dm:d1',
  request: 'Which one?',
  options: [{ value: 'x', label: 'This' }],
  state: 'waiting',
  createdAt: at,
  updatedAt: at,
}
const thread = {
  id: 't1',
  projectId: 'p1',
  title: 'Map',
  state: 'working',
  requestedBy: 'u1',
  createdAt: at,
  updatedAt: at,
}

/** Shows a row as a screen does; gives where its links led. */
function show(record: TimelineRecord, answers: Parameters<typeof fakeBackend>[0]) {
  const navigate = vi.fn()
  const place = { id: 'd1', name: 'Mara', botName: (id: string) => (id === 'b1' ? 'Tide' : undefined) }
  renderWith(
    fakeBackend(answers),
    <RouterContextProvider router={routerAt('/channels/dms/d1')}>
      <AppNavigateContext value={navigate}>
        <ProjectPlaceContext value={place}>
          <PlaceTimelineRow record={record} />
        </ProjectPlaceContext>
      </AppNavigateContext>
    </RouterContextProvider>,
  )
  return navigate
}

test('a bot’s question in a direct chat is the bot’s, and shows its answer', async () => {
  const answer = { by: 'u1', values: ['x'], at }
  show(
    { kind: 'ask', id: 'a1', project: 'dm:d1' },
    {
      'ask.get': () => ask,
      'ask.answer': () => ({ ...ask, state: 'answered', answer, updatedAt: '2026-05-03T09:00:00.000Z' }),
    },
  )
  await expect.element(page.getByText('Tide wants to')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'This: Tide' }))
  await expect.element(page.getByText('Someone chose This for Tide')).toBeVisible()
})

test('a refused answer leaves the question open', async () => {
  const refuse = () => Promise.reject(new Error('No'))
  show({ kind: 'ask', id: 'a1', project: 'd1' }, { 'ask.get': () => ask, 'ask.answer': refuse })
  await userEvent.click(page.getByRole('button', { name: 'This: Tide' }))
  await expect.element(page.getByRole('alert')).toHaveTextContent('The answer didn’t go through. Try again.')
  await expect.element(page.getByRole('button', { name: 'This: Tide' })).toBeEnabled()
})

test('a link leads through the application, unless somebody wants a window of its own', async () => {
  const record = { kind: 'threadBack', id: 't1', project: 'p1' } as const
  const navigate = show(record, { 'thread.get': () => ({ ...thread, backAt: at }) })
  const link = page.getByRole('link', { name: 'Map' })
  const stay = (event: Event) => event.preventDefault()
  addEventListener('click', stay)
  await userEvent.click(link, { modifiers: ['Control'] })
  expect(navigate).not.toHaveBeenCalled()
  await userEvent.click(link)
  removeEventListener('click', stay)
  expect(navigate.mock.calls).toEqual([['/modules/threads/t1']])
})

test('what can’t be read says so', async () => {
  show({ kind: 'threadBack', id: 't1', project: 'p1' }, { 'thread.get': () => thread })
  await expect.element(page.getByText('This isn’t available to you.')).toBeVisible()
})
