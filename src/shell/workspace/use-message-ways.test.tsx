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
