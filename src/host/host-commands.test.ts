import { expect, test, vi } from 'vitest'
import { hostCommands } from './host-commands.ts'

test('a link waits for the screens and is followed once; a newer one takes its place', () => {
  const opened = vi.fn()
  const { setLink, tell, onCommand } = hostCommands(opened)
  tell({ type: 'toggle-mute' })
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

test('what opened the window waits for its screens, and only once', () => {
  const { tell, onCommand } = hostCommands(vi.fn())
  tell({ type: 'voice-settings' })
  tell({ type: 'settings', page: 'profile' })
  const first = vi.fn()
  onCommand(first)()
  tell({ type: 'voice-settings' })
  const second = vi.fn()
  onCommand(second)
  expect(first.mock.calls).toEqual([[{ type: 'settings', page: 'profile' }]])
  expect(second).not.toHaveBeenCalled()
})
