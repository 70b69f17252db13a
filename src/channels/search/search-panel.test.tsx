import '#design/sheets.css'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { Page } from '#modules/search/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { SearchPanel, type SearchPaging } from './search-panel.tsx'
import * as search from './search.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

const message = (id: string, fields: object = {}) => ({
  kind: 'message',
  id,
  placeId: 'channel:c1',
  title: 'general',
  text: `The launch ${id}`,
  author: { kind: 'person', id: 'ana' },
  authorName: 'Ana',
  attachments: [],
  at: '2027-05-01T10:00:00.000Z',
  ...fields,
})
const card = {
  kind: 'card',
  id: 'k1',
  projectId: 'p1',
  projectName: 'Tidepool',
  key: 'TIDE-1',
  title: 'Launch',
  text: '',
  state: 'open',
  priority: 'none',
  updatedAt: '2027-05-01T10:00:00.000Z',
}

function openPanel(room: string, answer: (input: Record<string, unknown>) => unknown) {
  const backend = fakeBackend({ 'search.search': answer })
  const ways = { onJump: vi.fn(), onJumpCard: vi.fn(), onJumpThread: vi.fn(), onClose: vi.fn() }
  function Host() {
    const [paging, setPaging] = useState<SearchPaging>({ number: 0 })
    return <SearchPanel room={room} query="launch in:general" paging={paging} onPaging={setPaging} {...ways} />
  }
  renderWith(backend, <Host />)
  return { ...ways, backend }
}

test('everybody can use it in each of its states', () => checkExamples(search))

test('a server is searched page by page, and a hit leads to its message', async () => {
  const pages: Record<string, Partial<Page> & object> = {
    first: { next: 'second', page: 0, hits: [message('a', { thread: { id: 't1', name: 'Talk' } })] as never },
    second: { previous: 'first', page: 1, hits: [message('b')] as never },
  }
  const { backend, onJump } = openPanel('s1', ({ cursor = 'first' }) => ({
    words: ['launch'],
    total: 30,
    pages: 2,
    ...pages[String(cursor)],
  }))
  await expect.element(page.getByText('30 results')).toBeVisible()
  expect(document.querySelector('mark')?.textContent).toBe('launch')
  await userEvent.click(page.getByText('The launch a'))
  const thread = { id: 't1', parentId: 'c1' }
  expect(onJump).toHaveBeenCalledWith({ id: 'a', channelId: 'c1', at: Date.parse('2027-05-01T10:00Z'), thread })
  const next = page.getByRole('button', { name: 'Next page' }).element()
  await userEvent.click(next)
  await expect.element(page.getByText('The launch b')).toBeVisible()
  expect(next.isConnected, 'whoever leafs on finds the button where it was').toBe(true)
  await userEvent.click(page.getByRole('button', { name: 'Previous page' }))
  await expect.element(page.getByText('The launch a')).toBeVisible()
  const asked = { placeId: 'server:s1', kind: 'message', text: 'launch in:general', limit: 25 }
  expect(backend.inputs()).toContainEqual({ ...asked, cursor: 'first' })
})

test('cards are another search, whose index may not count', async () => {
  const { onJumpCard } = openPanel('s1', ({ kind }) => ({ words: [], hits: kind === 'card' ? [card] : [] }))
  await expect.element(page.getByText('No results')).toBeVisible()
  await userEvent.click(page.getByRole('tab', { name: 'Cards' }))
  await userEvent.click(page.getByText('TIDE-1'))
  expect(onJumpCard).toHaveBeenCalledWith({ id: 'k1', projectId: 'p1', key: 'TIDE-1' })
  await expect.element(page.getByText('1 result')).toBeVisible()
  expect(page.getByText(/^Page/).query()).toBeNull()
})

test('a direct chat has messages only; one that cannot be searched says so once', async () => {
  const { backend } = openPanel('dm:d1', () => {
    throw new RpcError('NOT_FOUND', 'No such place', 404)
  })
  await expect.element(page.getByText("Can't search here")).toBeVisible()
  expect(page.getByRole('tab').query()).toBeNull()
  expect(backend.inputs()[0]).toMatchObject({ placeId: 'dm:d1', kind: 'message' })
})

test('what fails is tried again', async () => {
  let isDown = true
  openPanel('s1', () => {
    if (isDown) throw new RpcError('INTERNAL', 'Down', 500)
    return { words: [], hits: [message('a')] }
  })
  await expect.element(page.getByText('Search unavailable')).toBeVisible()
  // The page tries again by itself, too.
  document.addEventListener('click', () => (isDown = false), { capture: true, once: true })
  await userEvent.click(page.getByRole('button', { name: 'Try again' }))
  await expect.element(page.getByText('1 result')).toBeVisible()
})

test('what somebody no longer sees leaves the results', async () => {
  const hits = [message('a')]
  const { backend } = openPanel('s1', () => ({ words: [], hits: [...hits] }))
  await expect.element(page.getByText('The launch a')).toBeVisible()
  await expect.poll(backend.topics).toContain('scopes:server:s1:capabilities')
  hits.pop()
  backend.publish('scopes:server:s1:capabilities', 'revoked', { object: 'channel:c1' })
  await expect.element(page.getByText('No results')).toBeVisible()
})
