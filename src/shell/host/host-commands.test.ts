import { expect, test, vi } from 'vitest'
import { hostCommands } from './host-commands.ts'

test('a link waits for the screens and is followed once; a newer one takes its place', () => {
  const opened = vi.fn()
  const { setLink, tell, onCommand } = hostCommands(opened)
  tell({ type: 'voice-settings' })
  setLink('/older')
  setLink('/newer')
  const first = vi.fn()
  const stop = onCommand(first)
  onCommand(vi.fn())
  setLink(null) // the main process has heard of it
  expect(first.mock.calls).toEqual([[{ type: 'navigate', path: '/newer' }]])
  expect(opened.mock.calls).toEqual([['/newer']])

  setLink('/newer')
  stop()
  setLink('/third')
  expect(first).toHaveBeenCalledTimes(2)
  expect(opened.mock.calls.flat()).toEqual(['/newer', '/newer', '/third'])
})
