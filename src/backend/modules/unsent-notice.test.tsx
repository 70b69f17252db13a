import { expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { showUnsent } from './unsent-notice.ts'

test('what was written can be copied before it is gone', async () => {
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const discard = vi.fn()
  const input = { id: 'card-with-a-very-long-id', title: 'T', text: 'Long text' }
  showUnsent({ name: 'card.edit', input, requestId: 'r1', retry: async () => {}, discard })
  const toast = defaultToaster.toasts().find(({ id }) => id === 'unsent:r1')
  expect(toast).toMatchObject({ title: "A change couldn't be saved.", description: 'Long text' })
  await toast?.cancel?.onCancel?.(new Event('click'), { source: 'pointer' } as never)
  expect(copied).toHaveBeenCalledWith('Long text')
  expect(discard).toHaveBeenCalledOnce()
})

test('many changes that are refused for the same reason make one notice', () => {
  const refused = { name: 'card.edit', input: {}, refusal: new Error('No.'), retry: async () => {}, discard: () => {} }
  for (const requestId of ['r2', 'r3']) showUnsent({ ...refused, requestId })
  expect(defaultToaster.toasts().filter(({ description }) => description === 'No.')).toHaveLength(1)
})
