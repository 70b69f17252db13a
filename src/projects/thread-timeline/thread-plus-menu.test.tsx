import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ThreadPlusMenu, ThreadPlusSlot } from './thread-plus-menu.tsx'
import { ThreadConnectorsContext } from './thread-connectors.ts'

test('a connector is switched off for one thread; that another window did so before counts as done', async () => {
  const at = '2026-05-03T08:00:00.000Z'
  const connector = {
    id: 'c1',
    placeId: 'server:s1',
    name: 'tides',
    url: 'https://tides.example.com',
    auth: { kind: 'none' },
    approval: [],
    status: 'connected',
    tools: [],
    createdBy: 'u1',
    createdAt: at,
    updatedAt: at,
  }
  let code = 'ALREADY_ATTACHED'
  const backend = fakeBackend({
    'connector.listForPlace': () => [connector, { ...connector, id: 'c2', name: 'gone', status: 'removed' }],
    'binding.list': () => [],
    'binding.attach': () => {
      throw Object.assign(new Error(code), { code })
    },
  })
  renderWith(
    backend,
    <ThreadConnectorsContext value={{ serverId: 's1', canManageServer: false }}>
      <ThreadPlusSlot projectId="p1" threadId="t1" />
    </ThreadConnectorsContext>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Add to this thread' }))
  const item = page.getByRole('menuitemcheckbox')
  await expect.element(item).toHaveTextContent('tides')
  await userEvent.click(item)
  await vi.waitFor(() => expect(backend.called()).toContain('binding.attach'))
  expect(backend.inputs().at(-1)).toMatchObject({ kind: 'connectorOff', thingId: 'c1', placeId: 'p1/thread/t1' })
  await expect.element(page.getByText('That didn’t change. Try again.')).not.toBeInTheDocument()
  code = 'UNKNOWN_PLACE'
  await userEvent.click(item)
  await expect.element(page.getByText('That didn’t change. Try again.')).toBeVisible()
})

test('without connectors, only admins of the server are led to its settings', async () => {
  const onManage = vi.fn()
  const { rerender } = render(<ThreadPlusMenu items={[]} onToggle={async () => {}} />)
  await userEvent.click(page.getByRole('button'))
  await expect.element(page.getByRole('menuitem', { name: 'Ask a server admin' })).toHaveAttribute('aria-disabled')
  rerender(<ThreadPlusMenu items={[]} onToggle={async () => {}} onManage={onManage} />)
  await userEvent.click(page.getByRole('menuitem', { name: 'Open server settings' }))
  expect(onManage).toHaveBeenCalledOnce()
})
