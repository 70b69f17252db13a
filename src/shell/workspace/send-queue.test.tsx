import { expect, test } from 'vitest'
import { createOutbox } from '#src/outbox/outbox.ts'
import { render } from '#src/lib/testing/render.tsx'
import { useUnsent } from './send-queue.ts'

type Messages = Parameters<typeof useUnsent>[2]

test('what was sent long ago is not shown as unsent when newer messages have pushed it out of the list', async () => {
  const queue = createOutbox({
    send: () => Promise.resolve('2030-01-01T09:00:00.000Z'),
    explain: () => ({ problem: 'offline', lost: true }),
    isTransient: () => false,
  })
  const Unsent = ({ messages }: { readonly messages: Messages }) =>
    useUnsent(queue, 'general', messages).map(({ payload }) => String(payload.text))
  const { host, rerender } = render(<Unsent messages={[]} />)
  queue.add('general', { text: 'Hello' })
  await expect.poll(() => queue.items()[0]?.posted).toBeDefined()
  expect(host.textContent).toBe('Hello')

  rerender(<Unsent messages={[{ at: '2030-01-01T10:00:00.000Z' }]} />)
  expect(host.textContent).toBe('')
  expect(queue.items()).toEqual([])
  queue.dispose()
})
