import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { useOpenThread } from './use-open-thread.ts'

type Open = ReturnType<typeof useOpenThread>

test('a thread opens as a step that can be undone, and closes without one', async () => {
  const router = routerAt('/channels/s1/c1')
  let thread: Open | undefined
  const Screen = ({ channelId }: { readonly channelId: string }) => {
    thread = useOpenThread(channelId)
    return thread.threadOpen?.threadId
  }
  const screen = (channelId: string) => (
    <RouterContextProvider router={router}>
      <Screen channelId={channelId} />
    </RouterContextProvider>
  )
  const { host, rerender } = render(screen('c1'))
  const focus = { id: 'm1', at: 1, exact: true }

  thread?.setThreadOpen({ channelId: 'c1', threadId: 't1', focus })
  await expect.poll(() => host.textContent).toBe('t1')
  expect([thread?.threadOpen?.focus, router.history.length]).toEqual([focus, 2])
  thread?.setThreadOpen(null)
  await expect.poll(() => host.textContent).toBe('')
  expect([router.state.location.href, router.history.length]).toEqual(['/channels/s1/c1', 2])

  await router.navigate({ href: '/channels/s1/c2?thread=t1' })
  rerender(screen('c2'))
  await expect.poll(() => host.textContent).toBe('t1')
  expect(thread?.threadOpen?.focus).toBeUndefined()
})
