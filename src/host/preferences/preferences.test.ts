import { beforeEach, expect, test, vi } from 'vitest'
import { initialSettings } from '#bridge/settings.ts'
import { fakeHost } from '../testing/fake-host.ts'

const stored = { ...initialSettings, soundVolume: 10 }

beforeEach(() => {
  vi.resetModules()
})

/** A fresh page, whose main process answers with these settings. */
async function start(settings: unknown) {
  const host = fakeHost({ 'app.getStore': () => settings })
  const page = await import('./preferences.ts')
  const { settingsAdapter, settingsState } = await import('./settings-adapter.ts')
  page.bindPreferences(settingsAdapter)
  return { ...page, ...host, settingsState }
}

test('the page’s own defaults hold until the stored settings are known', async () => {
  const older = { ...stored, notificationText: undefined }
  const { getPreferences, savePreferences, settingsState, asked } = await start(older)
  expect([getPreferences().muteShortcut, settingsState()]).toEqual(['', 'loading'])
  savePreferences({ theme: 'dark' })
  expect(asked('app.setStore')).toEqual([]) // it would overwrite all that isn't known yet
  await expect.poll(settingsState).toBe('ready')
  expect(getPreferences()).toEqual(stored)
})

test('settings are written whole, and a change isn’t lost to an older message', async () => {
  const { getPreferences, savePreferences, settingsState, subscribePreferences, asked, tell } = await start(stored)
  await expect.poll(settingsState).toBe('ready')
  const listener = vi.fn()
  subscribePreferences(listener)
  savePreferences({ theme: 'dark' })
  savePreferences({ inputDevice: 'usb' })
  expect(listener).toHaveBeenCalledTimes(2)
  tell('store', 'settings', { ...stored, theme: 'dark' })
  savePreferences({ outputDevice: 'usb' })
  const saved = { ...stored, theme: 'dark', inputDevice: 'usb', outputDevice: 'usb' }
  expect(asked('app.setStore').at(-1)).toEqual({ name: 'settings', value: saved })
  expect(getPreferences()).toEqual(saved)
})

test('a refused change doesn’t hold up later ones', async () => {
  const { savePreferences, settingsState, asked, call } = await start(stored)
  await expect.poll(settingsState).toBe('ready')
  call.mockRejectedValueOnce(new Error('soundVolume'))
  savePreferences({ soundVolume: 150 })
  await new Promise(resolve => setTimeout(resolve))
  savePreferences({ theme: 'light' })
  expect(asked('app.setStore').at(-1)).toEqual({ name: 'settings', value: { ...stored, theme: 'light' } })
})

test('what only this page shows lasts until the stored settings come again', async () => {
  const { getPreferences, patchPreferences, settingsState, asked, tell } = await start(stored)
  await expect.poll(settingsState).toBe('ready')
  patchPreferences({ showMembers: false })
  expect([getPreferences().showMembers, asked('app.setStore')]).toEqual([false, []])
  tell('store', 'settings', { ...stored, soundVolume: 150 })
  expect(getPreferences().showMembers).toBe(false)
  tell('store', 'settings', stored)
  expect([getPreferences().showMembers, settingsState()]).toEqual([true, 'ready'])
})

test('settings that can’t be read stay so', async () => {
  const { settingsState, tell } = await start({ ...stored, soundVolume: 150 })
  await expect.poll(settingsState).toBe('failed')
  tell('store', 'settings', stored)
  expect(settingsState()).toBe('failed')
})
