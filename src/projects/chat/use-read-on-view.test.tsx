import { expect, test, vi } from 'vitest'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useReadOnView } from './use-read-on-view.ts'

function Project({ id }: { readonly id: string }) {
  useReadOnView(id)
  return null
}

test('a project that somebody looks at is marked read, if it was unread', async () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  const at = '2026-11-27T12:05:00.000Z'
  const entry = { readThrough: at, unread: 1, mentions: 0, latestAt: at, level: 'all' }
  const backend = fakeBackend({
    'readState.mine': () => ({ items: [{ ...entry, placeId: 'channel:p2' }] }),
    'readState.notices': () => ({ items: [] }),
    'readState.markRead': ({ placeId }) => ({ userId: 'me', placeId, readThrough: at }),
  })
  render(
    <FakeModules backend={backend} viewerId="me">
      <Project id="p1" />
      <Project id="p2" />
    </FakeModules>,
  )
  const marked = () =>
    backend.called().flatMap((called, index) => (called === 'readState.markRead' ? [backend.inputs()[index]] : []))
  await expect.poll(marked).toMatchObject([{ placeId: 'channel:p2' }])
})
