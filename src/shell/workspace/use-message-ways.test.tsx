import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import type { PlaceState } from '../place/place-state.ts'
import { useMessageWays } from './use-message-ways.ts'

const place = { sid: 's1', cid: 'c1', channel: { _id: 'c1', name: 'news', type: 'text' } } as PlaceState

test('a link to a message leads there each time that it is followed', async () => {
  const router = routerAt('/')
  const gone = new RpcError('NOT_FOUND', 'No such message', 404)
  const Ways = () => {
    const { jump, onJumped } = useMessageWays(place, { focusThread: () => {} }, () => {})
    return jump && <button onClick={onJumped}>{jump.id}</button>
  }
  renderWith(
    fakeBackend({ 'message.get': () => Promise.reject(gone) }),
    <RouterContextProvider router={router}>
      <Ways />
    </RouterContextProvider>,
  )
  for (const _ of ['first', 'again']) {
    await router.navigate({ href: '/channels/s1/c1?message=m1' })
    await page.getByRole('button', { name: 'm1' }).click()
  }
})

test('a link leads to its message once somebody answers, not past it while nobody does', async () => {
  const failures = [new TypeError('Failed to fetch'), new RpcError('NOT_FOUND', 'No such message', 404)]
  const backend = fakeBackend({
    'message.get': () => {
      throw failures.shift() ?? new Error('asked again')
    },
  })
  const Ways = () => {
    const { jump } = useMessageWays(place, { focusThread: () => {} }, () => {})
    return jump && <p>{`to ${jump.id} after ${backend.called().length} tries`}</p>
  }
  renderWith(
    backend,
    <RouterContextProvider router={routerAt('/channels/s1/c1?message=m1')}>
      <Ways />
    </RouterContextProvider>,
  )
  await expect.element(page.getByText('to m1 after 2 tries')).toBeInTheDocument()
})

test('a message to a project is looked for in the project’s chat', async () => {
  const project = { _id: 'p1', server_id: 's1', name: 'App', type: 'text', bot_project: true } as const
  const server = { _id: 's1', name: 'Garden', owner_id: 'u1', channels: [project], members: [] }
  const router = routerAt('/channels/s1/c1')
  const Ways = () => {
    const { openFromInbox } = useMessageWays({ ...place, server }, { focusThread: () => {} }, () => {})
    const open = () => openFromInbox({ room: 's1', channelId: 'p1', message: { id: 'm1', at: 1 } })
    return <button onClick={open}>Open</button>
  }
  renderWith(
    fakeBackend({}),
    <RouterContextProvider router={router}>
      <Ways />
    </RouterContextProvider>,
  )
  await page.getByRole('button', { name: 'Open' }).click()
  await expect
    .poll(() => router.state.location)
    .toMatchObject({
      pathname: '/channels/s1/p1',
      search: { message: 'message:m1' },
    })
})
