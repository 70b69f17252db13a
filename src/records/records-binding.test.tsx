import { Component, type ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import type { Records } from './create-records.ts'
import { RecordsProvider, usePersistence, useRecords, useRecordsView } from './records-binding.tsx'
import { cardRecords } from './testing/card-records.ts'
import { fakeBackend } from './testing/fake-backend.ts'
import { cardOf, openStore, settled } from './testing/windows.ts'
import { useRows } from './use-rows.ts'

const TOPIC = 'projects:p1:cards'

function Board({ projectId }: { projectId?: string }) {
  const { collections } = useRecords(cardRecords)
  const { status, data } = useRows(collections.Card, projectId === undefined ? undefined : { projectId })
  return <p role="status">{`${status}: ${data.map(card => card.title).join(', ')}`}</p>
}

function List({ projectId }: { projectId?: string }) {
  const { status, data = [] } = useRecordsView(cardRecords, 'list', projectId === undefined ? undefined : { projectId })
  return <p role="note">{`${status}: ${data.map(card => card.title).join(', ')}`}</p>
}

/** Hands out what the hooks give. */
function Probe({ found }: { found: unknown[] }) {
  found.push(useRecords(cardRecords), usePersistence())
  return null
}

test('rows and views load once, stay current, and wait for something to show', async () => {
  const backend = fakeBackend({ 'card.list': () => [cardOf('a')] })
  const screen = (projectId?: string) => (
    <RecordsProvider {...backend}>
      <Board projectId={projectId} />
      <List projectId={projectId} />
    </RecordsProvider>
  )
  const { rerender, unmount } = render(screen())
  await settled()
  await expect.element(page.getByRole('status')).toHaveTextContent('loading:')
  expect(backend.called()).toEqual([])

  rerender(screen('p1'))
  await expect.element(page.getByRole('status')).toHaveTextContent('ready: Card a')
  await expect.element(page.getByRole('note')).toHaveTextContent('ready: Card a')
  expect(backend.called()).toEqual(['card.list', 'card.list'])

  backend.answers['card.list'] = () => [cardOf('a', 2, { title: 'New' })]
  backend.publish(TOPIC, 'updated', cardOf('a', 2, { title: 'New' }))
  await expect.element(page.getByRole('status')).toHaveTextContent('ready: New')
  await expect.element(page.getByRole('note')).toHaveTextContent('ready: New')
  unmount()
  await settled()
  expect(backend.topics()).toEqual([])
})

test('a provider keeps one instance of each module until its connection or viewer changes', async () => {
  const backend = fakeBackend()
  const persistence = openStore()
  const found: unknown[] = []
  const screen = (viewerId: string, onRefused = () => {}) => (
    <RecordsProvider {...backend} persistence={persistence} viewerId={viewerId} onRefused={onRefused}>
      <Probe found={found} />
      <Probe found={found} />
    </RecordsProvider>
  )
  const { rerender } = render(screen('u1'))
  rerender(screen('u1', vi.fn()))
  expect(new Set(found).size).toBe(2)
  const [before] = found as Records<typeof cardRecords.contract, typeof cardRecords.spec>[]
  expect(found[1]).toBe(persistence)

  rerender(screen('u2'))
  await settled()
  expect(new Set(found).size).toBe(3)
  await expect(before?.commands.remove({ id: 'a' }).settled).rejects.toThrow('Disposed')
})

test('outside a provider the hooks say what is missing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  class Catch extends Component<{ children: ReactNode }> {
    override state = { message: '' }
    static getDerivedStateFromError = (error: Error) => ({ message: error.message })
    override render = () => this.state.message || this.props.children
  }
  const { host } = render(
    <Catch>
      <Probe found={[]} />
    </Catch>,
  )
  expect(host.textContent).toBe('useRecords needs a RecordsProvider above it')
})
