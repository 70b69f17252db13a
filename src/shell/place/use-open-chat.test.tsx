import { expect, test, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleAccount, sampleChat } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useOpenChat } from './use-open-chat.ts'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

function Chat({ id }: { readonly id: string }) {
  const chat = useOpenChat(id, [])
  return chat === null ? 'gone' : (chat?.user.name ?? 'loading')
}

test('a chat that isn’t listed is gone only when the backend says so, not while nobody answers', async () => {
  let isOffline = true
  const get = vi.fn(({ id }: Record<string, unknown>) => {
    if (isOffline) throw new TypeError('Failed to fetch')
    if (id === 'closed') throw new RpcError('NOT_FOUND', 'No such chat', 404)
    return sampleChat('new', ['me', 'ana'])
  })
  const backend = fakeBackend({
    'directChat.get': get,
    'account.lookupMany': ({ ids }) => (ids as string[]).map(id => sampleAccount(id)),
  })
  const screen = (id: string) => (
    <FakeModules backend={backend} viewerId="me">
      <Chat id={id} />
    </FakeModules>
  )
  const { host, rerender } = render(screen('new'))
  await expect.poll(() => get.mock.settledResults.length).toBeGreaterThan(1)
  expect(host.textContent).toBe('loading')
  isOffline = false
  await expect.poll(() => host.textContent, { timeout: 5000 }).toBe('ana')
  rerender(screen('closed'))
  await expect.poll(() => host.textContent).toBe('gone')
})
