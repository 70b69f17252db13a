import { expect, test, vi } from 'vitest'
import { initialSettings } from '#bridge/settings.ts'
import { createVoiceKeys, voiceKeysOf } from './keys.ts'
import { createKeys } from './runtime/keys.ts'

test('a key that is down when it is replaced is told as let go', async () => {
  let press = (_code: number, _isDown: boolean) => {}
  const keys = createKeys(async () => ({
    codes: { F5: 5, F6: 6 },
    start(onKey) {
      press = onKey
      return () => {}
    },
  }))
  const send = vi.fn()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const holdKeys = createVoiceKeys(keys, send)
  const hold = async (pushToTalkShortcut: string, pushToMuteShortcut = '') => {
    holdKeys(voiceKeysOf({ ...initialSettings, pushToTalkShortcut, pushToMuteShortcut }))
    await Promise.resolve() // the hook has loaded
  }

  await hold('F5')
  press(5, true)
  await hold('F6', 'Ctrl+Plus')
  press(6, true)
  press(6, false)
  await hold('')
  press(6, true)
  expect(send.mock.calls.map(([{ type, down }]) => `${type} ${down}`)).toEqual([
    'push-to-talk true',
    'push-to-talk false',
    'push-to-talk true',
    'push-to-talk false',
  ])
  expect(warn).toHaveBeenCalledExactlyOnceWith("[harborloom] Ctrl+Plus isn't a key push to talk can hold")
})
