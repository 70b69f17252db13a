import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as documentExamples from './documents.examples.tsx'

const { backendWith, examples, coveringExamples, NewDocument, PageScreen, page: record } = documentExamples

test('everybody can use it in each of its states', () => checkExamples({ examples, coveringExamples }))

test('what is typed into a page outlives a new title and newer versions', async () => {
  const backend = backendWith('<p>Old</p>')
  const save = vi.fn<(input: Record<string, unknown>) => unknown>(() => ({ ...record, version: 4 }))
  backend.answers['output.update'] = save
  const { rerender } = render(<PageScreen backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'Edit HTML' }))
  const source = page.getByLabelText('HTML source')
  await expect.element(source).toHaveValue('<p>Old</p>')
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeDisabled()
  await userEvent.fill(source, '<p>Mine</p>')
  const read = backend.answers['output.read']
  backend.answers['output.read'] = input => Object.assign(Object(read?.(input)), { content: '<p>Theirs</p>' })
  rerender(<PageScreen backend={backend} record={{ ...record, title: 'Tide tables', version: 3 }} />)
  await expect.element(page.getByLabelText('Document title')).toHaveValue('Tide tables')
  await userEvent.click(page.getByRole('button', { name: 'Save' }))
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible()
  await expect.element(source).toHaveValue('<p>Mine</p>')
  expect(save.mock.lastCall?.[0]).toMatchObject({ content: '<p>Mine</p>' })
})

test('an earlier version is compared and brought back', async () => {
  const backend = backendWith('<p>High</p>')
  const restore = vi.fn<(input: Record<string, unknown>) => unknown>(() => ({ ...record, version: 3 }))
  backend.answers['output.restore'] = restore
  render(<PageScreen backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'History' }))
  await userEvent.click(page.getByRole('button', { name: /v1 ?Created/ }))
  await expect.element(page.getByText('v1 → v2')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Restore v1' }))
  await vi.waitFor(() => expect(restore.mock.lastCall?.[0]).toMatchObject({ id: 'o1', version: 1 }))
})

test('a new page shows its title as it was typed', async () => {
  const backend = backendWith('')
  const attach = vi.fn<(input: Record<string, unknown>) => unknown>(() => record)
  backend.answers['output.attach'] = attach
  render(<NewDocument backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'Create' }))
  await expect.element(page.getByText('Give the document a title.')).toBeVisible()
  await userEvent.click(page.getByText('Interactive page (HTML)'))
  await userEvent.fill(page.getByLabelText('Title'), ' Ebb <& flow ')
  await userEvent.click(page.getByRole('button', { name: 'Create' }))
  await vi.waitFor(() =>
    expect(attach.mock.lastCall?.[0]).toMatchObject({ title: 'Ebb <& flow', content: '<h1>Ebb &lt;&amp; flow</h1>\n' }),
  )
})
