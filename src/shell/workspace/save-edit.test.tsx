import { expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { saveEdit } from './save-edit.ts'

test('only what was typed last can be tried again', async () => {
  const run = vi.fn().mockRejectedValue(new Error('Down.'))
  const save = (topic: string) => saveEdit('c1', topic, run, "Couldn't save the topic.")
  save('Boats')
  save('Tides')
  await expect.poll(() => defaultToaster.toasts().length).toBe(1)
  run.mockResolvedValue({})
  defaultToaster.toasts()[0]?.action?.onAction?.(new Event('click'), { source: 'pointer' } as never)
  expect(run).toHaveBeenLastCalledWith('c1', 'Tides', false)
  save('Harbour')
  expect(defaultToaster.toasts()).toEqual([])
})
