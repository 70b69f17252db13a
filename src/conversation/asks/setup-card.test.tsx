import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Ask } from '#modules/ask/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { SetupCard } from './setup-card.tsx'

const at = '2026-05-03T08:00:00.000Z'
const ask: Ask = {
  id: 'a1',
  askedBy: { kind: 'coordinator', id: 'p1' },
  placeId: 'p1',
  setup: true,
  request: 'To begin with.',
  options: [
    { value: 't', label: 'Look around', group: 'threads' },
    { value: 'r', label: 'tide/app', group: 'repositories', recommended: true },
    { value: 'x', label: 'Nobody sees it', recommended: true },
  ],
  state: 'waiting',
  createdAt: at,
  updatedAt: at,
}

test('what is on is done, but nothing that nobody saw; a failure leaves the choice', async () => {
  const refuse = () => Promise.reject(new Error('No'))
  const backend = fakeBackend({ 'ask.answer': refuse, 'ask.withdraw': refuse })
  const { host } = renderWith(backend, <SetupCard ask={ask} personName={() => 'Mara'} />)
  expect(Array.from(host.querySelectorAll('h3'), heading => heading.textContent)).toEqual(['Repositories', 'Threads'])
  const update = page.getByRole('button', { name: 'Update setup' })
  await userEvent.click(page.getByRole('switch', { name: 'Look around' }))
  await userEvent.click(update)
  await expect.element(page.getByRole('alert')).toHaveTextContent('That didn’t go through. Try again.')
  for (const name of ['Look around', 'tide/app']) await userEvent.click(page.getByRole('switch', { name }))
  await expect.element(update).toBeDisabled()
  await userEvent.click(page.getByRole('button', { name: 'Not now' }))
  await expect.poll(backend.inputs).toMatchObject([{ values: ['t', 'r'] }, { outcome: 'setup skipped' }])
})
