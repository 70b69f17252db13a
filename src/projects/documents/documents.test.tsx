import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { messageYjsSyncStep2 } from 'y-protocols/sync'
import { Doc, encodeStateAsUpdate } from 'yjs'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as documentExamples from './documents.examples.tsx'

const { backendWith, examples, coveringExamples, NewDocument, PageScreen, page: record } = documentExamples

test('everybody can use it in each of its states', () => checkExamples({ examples, coveringExamples }))

test('what is typed into a page outlives a new title, newer versions and a look elsewhere', async () => {
  const backend = backendWith('<p>Old</p>')
  const save = vi.fn<(input: Record<string, unknown>) => unknown>(() => ({ ...record, version: 4 }))
  backend.answers['output.update'] = save
  const { rerender, unmount } = render(<PageScreen backend={backend} />)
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
  await userEvent.fill(source, '<p>More</p>')
  unmount()
  render(<PageScreen backend={backend} />)
  await expect.element(source).toHaveValue('<p>More</p>')
})

/** A service that holds nothing yet. */
class EmptyService extends EventTarget {
  static readonly OPEN = 1
  readonly readyState = 1
  constructor() {
    super()
    setTimeout(() => {
      const user = { id: 'u1', name: 'Mara', color: '#0b6bcb', kind: 'person' }
      this.say({ type: 'doc.meta', user, canWrite: true, seeded: false })
      const nothing = encodeStateAsUpdate(new Doc())
      this.say({ type: 'yjs.sync', data: btoa(String.fromCharCode(messageYjsSyncStep2, nothing.length, ...nothing)) })
    })
  }
  say(frame: object) {
    this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(frame) }))
  }
  send() {}
  close() {}
}

test('a doc shows its stored text, goes by its title of now, and keeps the last words when it is closed', async () => {
  vi.stubGlobal('WebSocket', EmptyService)
  const backend = backendWith('# Tides\n\n- [ ] High')
  const keep = vi.fn<(input: Record<string, unknown>) => unknown>(() => record)
  backend.answers['output.update'] = keep
  const { rerender, unmount } = render(<PageScreen backend={backend} record={{ ...record, kind: 'doc' }} />)
  await expect.element(page.getByRole('textbox', { name: 'Tides' })).toHaveAttribute('contenteditable', 'true')
  rerender(<PageScreen backend={backend} record={{ ...record, kind: 'doc', title: 'Tide tables' }} />)
  const text = page.getByRole('textbox', { name: 'Tide tables' })
  await expect.element(text.getByRole('heading', { name: 'Tides' })).toBeVisible()
  await userEvent.click(text.getByText('High', { exact: true }))
  await userEvent.keyboard('{End} and low')
  unmount()
  await vi.waitFor(() => expect(keep).toHaveBeenCalledOnce())
  expect(keep.mock.lastCall?.[0]).toMatchObject({ content: '# Tides\n\n- [ ] High and low', source: 'live' })
  vi.unstubAllGlobals()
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

test('a text that couldn’t be read is read again when the history opens', async () => {
  const backend = backendWith('<p>High</p>')
  const read = backend.answers['output.read']
  backend.answers['output.read'] = () => {
    throw new Error('No')
  }
  render(<PageScreen backend={backend} />)
  const failure = page.getByText('Couldn’t load document')
  await expect.element(failure).toBeVisible()
  Object.assign(backend.answers, { 'output.read': read })
  await userEvent.click(page.getByRole('button', { name: 'History' }))
  await expect.element(failure).not.toBeInTheDocument()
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
