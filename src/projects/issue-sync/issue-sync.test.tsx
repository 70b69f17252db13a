import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as syncExamples from './issue-sync.examples.tsx'

const { backendWith, Sync } = syncExamples
const updatedAt = '2026-05-04T08:00:00.000Z'

test('everybody can use it in each of its states', () => checkExamples({ examples: syncExamples.examples }))

test('another repository is synced as soon as it is picked', async () => {
  const backend = backendWith({ github: { enabled: true, repo: 'A/API' } })
  const configure = vi.fn<(input: Record<string, unknown>) => unknown>(({ github }) => ({
    projectId: 'p1',
    updatedAt,
    github,
  }))
  backend.answers['card.configureSync'] = configure
  render(<Sync backend={backend} />)
  const field = page.getByRole('combobox', { name: 'GitHub repository' })
  await expect.element(field).toHaveTextContent('a/api')
  await userEvent.click(field)
  await userEvent.click(page.getByRole('option', { name: 'a/web' }))
  await vi.waitFor(() => expect(configure).toHaveBeenCalledOnce())
  expect(configure.mock.lastCall?.[0]).toMatchObject({ github: { enabled: true, repo: 'a/web' } })
})

test('the only team of a key is chosen, and the key stays when it couldn’t be saved', async () => {
  const backend = backendWith()
  Object.assign(backend.answers, {
    'card.listLinearTeams': () => [{ id: 't1', key: 'TIDE', name: 'Tidepool' }],
    'card.configureSync': () => {
      throw Object.assign(new Error('Could not reach the external issue provider'), { code: 'SYNC_FAILED' })
    },
  })
  render(<Sync backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'Connect Linear' }))
  const key = page.getByLabelText(/^API key/)
  await userEvent.fill(key, 'secret')
  await userEvent.click(page.getByRole('button', { name: 'Load teams' }))
  await expect.element(page.getByRole('combobox', { name: 'Linear team' })).toHaveTextContent('Tidepool (TIDE)')
  await userEvent.click(page.getByRole('button', { name: 'Save Linear sync' }))
  await expect.element(page.getByText('Could not reach the external issue provider')).toBeVisible()
  await expect.element(key).toHaveValue('secret')
})
