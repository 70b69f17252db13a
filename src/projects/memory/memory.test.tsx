import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as memoryExamples from './memory.examples.tsx'

const { backendWith, entry, Memory } = memoryExamples
const refuse = () => {
  throw Object.assign(new Error('No'), { code: 'REFUSED' })
}

test('everybody can use it in each of its states', () => checkExamples({ examples: memoryExamples.examples }))

test('a second field that is saved right after the first keeps it', async () => {
  const entries = [entry]
  const backend = backendWith(entries)
  let minute = 0
  const write = vi.fn<(input: Record<string, unknown>) => unknown>(fields => {
    entries[0] = { ...entry, ...fields, updatedAt: `2026-05-03T09:0${++minute}:00.000Z` }
    return entries[0]
  })
  backend.answers['memory.write'] = write
  render(<Memory backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: /^Releases/ }))
  await userEvent.fill(page.getByLabelText('Description'), 'When it goes out')
  await userEvent.fill(page.getByLabelText('What’s remembered'), 'On Mondays')
  await userEvent.tab()
  await vi.waitFor(() => expect(write).toHaveBeenCalledTimes(2))
  expect(write.mock.lastCall?.[0]).toMatchObject({ description: 'When it goes out', text: 'On Mondays' })
})

test('an entry that couldn’t be removed is back, and says so', async () => {
  const backend = backendWith([entry])
  backend.answers['memory.remove'] = refuse
  render(<Memory backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: /^Releases/ }))
  await userEvent.click(page.getByRole('button', { name: 'Remove' }))
  await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }))
  await expect.element(page.getByText('Couldn’t remove it. Try again in a moment.')).toBeVisible()
})

test('a name in use is replaced only after a word of warning, and what couldn’t be added is kept', async () => {
  const backend = backendWith([entry])
  backend.answers['memory.write'] = refuse
  render(<Memory backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'Add an entry' }))
  await userEvent.fill(page.getByLabelText('Name'), ' Releases ')
  await expect.element(page.getByText('This name is already used')).toBeVisible()
  await userEvent.fill(page.getByLabelText('Description'), 'New')
  await userEvent.fill(page.getByLabelText('What’s remembered'), 'Text')
  await userEvent.click(page.getByRole('button', { name: 'Replace entry' }))
  await expect.element(page.getByText('Couldn’t add the entry')).toBeVisible()
  await expect.element(page.getByLabelText('What’s remembered')).toHaveValue('Text')
})
