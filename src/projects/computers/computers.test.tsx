import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { computerOrder } from './computer-order.ts'
import * as computerExamples from './computers.examples.tsx'

const { backendWith, Computers, examples, laptop } = computerExamples

test('everybody can use it in each of its states', () => checkExamples({ examples }))

test('computers that are online come first, then the ones seen last', () => {
  const computers = [
    { id: 'away, just now', online: false, seenAt: '3' },
    { id: 'online, long ago', online: true, seenAt: '1' },
    { id: 'online', online: true, seenAt: '2' },
  ]
  expect(computerOrder(computers).map(({ id }) => id)).toEqual(['online', 'online, long ago', 'away, just now'])
})

test('a refused folder stays in its field, and an added one leaves it', async () => {
  const backend = backendWith([laptop])
  const allow = vi.fn<(input: Record<string, unknown>) => unknown>(() => {
    throw new Error('That isn’t a folder.')
  })
  backend.answers['computer.allow'] = allow
  render(<Computers backend={backend} />)
  const field = page.getByLabelText('Add allowed folder on Mara’s laptop')
  await userEvent.fill(field, ' /tmp/tides ')
  await userEvent.click(page.getByRole('button', { name: 'Add folder' }))
  await expect.element(page.getByText('That isn’t a folder.')).toBeVisible()
  await expect.element(field).toHaveValue(' /tmp/tides ')
  allow.mockImplementation(() => laptop)
  await userEvent.click(page.getByRole('button', { name: 'Add folder' }))
  await expect.element(field).toHaveValue('')
  expect(allow.mock.lastCall?.[0]).toMatchObject({ deviceId: 'd1', folder: '/tmp/tides' })
})
