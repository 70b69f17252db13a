import { expect, test, vi } from 'vitest'
import { control } from '#standin'
import { parseBinding } from './key-binding.ts'
import type { KeyHook } from './key-hook.ts'
import { createKeys } from './keys.ts'

test.each([
  ['CommandOrControl+Space', { key: 'Space', mods: ['ctrl'] }, { key: 'Space', mods: ['meta'] }],
  ['ALT+capslock', { key: 'CapsLock', mods: ['alt'] }],
  ['Shift', { mods: ['shift'] }],
  ['super+k+7', { key: '7', mods: ['meta'] }],
  ['num4', { key: 'Numpad4', mods: [] }],
  ['Ctrl+Plus', undefined],
  ['Ctrl+constructor', undefined],
  ['+', undefined],
])('%s', (accelerator, binding, onMac = binding) => {
  expect(parseBinding(accelerator, false)).toEqual(binding)
  expect(parseBinding(accelerator, true)).toEqual(onMac)
})

function keyboard() {
  const codes = { Ctrl: 1, CtrlRight: 2, F5: 3, A: 4 }
  let hear: ((code: number, isDown: boolean) => void) | undefined
  const hook: KeyHook = {
    codes,
    start(onKey) {
      hear = onKey
      return () => (hear = undefined)
    },
  }
  const press = (key: keyof typeof codes, isDown = true) => hear?.(codes[key], isDown)
  return { hook, press, isWatched: () => hear !== undefined }
}

test('a held binding goes down once and comes up once', async () => {
  const { hook, press, isWatched } = keyboard()
  const keys = createKeys(async () => hook)
  const heard: string[] = []
  const handlers = { down: () => void heard.push('down'), up: () => void heard.push('up') }
  const held = keys.hold('Ctrl+F5', handlers)
  await vi.waitUntil(isWatched)

  press('CtrlRight')
  press('F5')
  press('A')
  press('A', false)
  expect(heard).toEqual(['down'])
  press('CtrlRight', false)
  expect(heard).toEqual(['down', 'up'])

  press('Ctrl')
  held.dispose()
  held.dispose()
  expect(heard).toEqual(['down', 'up', 'down', 'up'])
  expect(isWatched()).toBe(false)
})

test.each(['lock-screen', 'suspend'] as const)('nothing is held any more after %s', async event => {
  const { hook, press, isWatched } = keyboard()
  const [down, up] = [vi.fn(), vi.fn()]
  const held = createKeys(async () => hook).hold('A', { down, up })
  await vi.waitUntil(isWatched)
  press('A')
  control.do.power(event)
  expect(up).toHaveBeenCalledOnce()
  press('A')
  expect(down).toHaveBeenCalledTimes(2)
  held.dispose()
})

test('a handler that throws stops no other; nothing is watched for nobody', async () => {
  const { hook, press, isWatched } = keyboard()
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const keys = createKeys(async () => hook)
  const down = vi.fn()
  const fail = () => {
    throw new Error('broken')
  }
  const first = keys.hold('A', { down: fail, up: fail })
  const second = keys.hold('A', { down, up: fail })
  await vi.waitUntil(isWatched)
  press('A')
  expect(down).toHaveBeenCalledOnce()
  expect(log).toHaveBeenCalledWith("[harborloom] a held key's handler threw", expect.any(Error))
  first.dispose()
  expect(isWatched()).toBe(true)
  second.dispose()

  keys.hold('A', { down, up: down }).dispose()
  expect(isWatched()).toBe(false)
  expect(() => keys.hold('Ctrl+Plus', { down, up: down })).toThrow('"Ctrl+Plus" names no key that can be held')
})

test('without a hook keys are unavailable until one loads', async () => {
  const { hook, press, isWatched } = keyboard()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const load = vi.fn<() => Promise<KeyHook | undefined>>().mockResolvedValueOnce(undefined).mockResolvedValue(hook)
  const keys = createKeys(load)
  const down = vi.fn()
  keys.hold('A', { down, up: down })
  await vi.waitUntil(() => warn.mock.calls.length > 0)
  expect(isWatched()).toBe(false)
  expect(await keys.status()).toEqual({ available: true, permitted: true })
  keys.askPermission()
  press('A')
  expect(down).toHaveBeenCalledOnce()
})
