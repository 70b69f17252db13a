import '#design/sheets.css'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as libraryExamples from './library.examples.tsx'

const { examples, backendWith, Files, file, Library, output } = libraryExamples
afterEach(() => vi.restoreAllMocks())

test('everybody can use it in each of its states', () => checkExamples({ examples }))

const begin = ({ name, contentType }: Record<string, unknown>) => ({
  file: { ...file, id: 'new', name, contentType, state: 'uploading' },
  upload: { path: '/put/new', method: 'PUT', expiresAt: file.createdAt },
})

test('an upload that is refused says so, and isn’t completed', async () => {
  const backend = backendWith([])
  backend.answers['file.begin'] = begin
  const put = vi.spyOn(window, 'fetch').mockResolvedValue(new Response('', { status: 403 }))
  render(<Files backend={backend} />)
  await userEvent.upload(page.getByLabelText('Upload project files'), new File(['abc'], 'notes'))
  await expect.element(page.getByText('Couldn’t upload notes (403).')).toBeVisible()
  expect(put.mock.calls[0]?.[1]?.headers).toEqual({ 'content-type': 'application/octet-stream' })
  expect(backend.called()).not.toContain('file.complete')
  const files = ['a.txt', 'b.txt'].map(name => new File(['abc'], name))
  await userEvent.upload(page.getByLabelText('Upload project files'), files)
  await expect.element(page.getByText('Uploaded 0 of 2 files. Couldn’t upload a.txt (403).')).toBeVisible()
})

test('a search takes the place of the list until it is cleared', async () => {
  const backend = backendWith([file])
  backend.answers['file.search'] = () => []
  render(<Files backend={backend} />)
  await expect.element(page.getByText('plan.txt')).toBeVisible()
  await userEvent.fill(page.getByLabelText('Search project files'), ' tide ')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('No matching files found.')).toBeVisible()
  expect(backend.inputs()).toContainEqual(expect.objectContaining({ query: 'tide' }))
  await userEvent.fill(page.getByLabelText('Search project files'), ' ')
  await expect.element(page.getByText('plan.txt')).toBeVisible()
})

test('an opened page has the place for itself, and leads back to its row', async () => {
  const backend = backendWith([file], [{ ...output, kind: 'page', title: 'Tide map' }])
  backend.answers['output.read'] = () => ({ content: '<p>Tide</p>' })
  render(<Library backend={backend} />)
  const row = page.getByRole('button', { name: /^Tide map/ })
  await userEvent.click(row)
  const back = page.getByRole('button', { name: 'Back to library' })
  await expect.element(back).toHaveFocus()
  await expect.element(page.getByRole('heading', { name: 'Project files' })).not.toBeInTheDocument()
  await userEvent.keyboard('{Enter}')
  await expect.element(row).toHaveFocus()
})
