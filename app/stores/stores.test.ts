import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { initialSettings, type Settings } from '#bridge/settings.ts'
import { initialShellState } from '#bridge/shell-state.ts'
import { openJsonFile } from '../runtime/json-file.ts'
import { openStores, storeService } from '../runtime/stores.ts'
import { stores } from './stores.ts'

const folder = mkdtempSync(join(tmpdir(), 'stores-'))
const path = join(folder, 'stores')
const tellWindows = vi.fn<(name: string, value: unknown) => void>()
beforeEach(() => {
  rmSync(path, { force: true })
  tellWindows.mockClear()
})
afterAll(() => rmSync(folder, { recursive: true }))

function open(saved?: string) {
  if (saved !== undefined) writeFileSync(path, saved)
  const opened = openStores(stores, openJsonFile(path), tellWindows)
  opened.load()
  return { ...storeService<typeof stores>(opened), set: opened.set }
}
const mine: Settings = { ...initialSettings, theme: 'dark', discordInvite: true }

test.each([
  ['nothing is saved', undefined, initialSettings],
  ['the file is spoilt', '{"settings":', initialSettings],
  ['a required setting is missing', { ...mine, closeToTray: undefined }, initialSettings],
  ['a setting is out of its bounds', { ...mine, soundVolume: 101 }, initialSettings],
  [
    'a newer version knows another theme',
    { ...mine, theme: 'sepia', drafts: { 'a.b': 'Hello' } },
    { ...initialSettings, drafts: { 'a.b': 'Hello' } },
  ],
  ['a setting with a default is missing', { ...mine, discordInvite: undefined }, { ...mine, discordInvite: false }],
])('settings when %s', (_case, saved, settings) => {
  const text = typeof saved === 'object' ? JSON.stringify({ settings: saved }) : saved
  expect(open(text).get('settings')).toEqual(settings)
})

test('a change is saved and told, the live state only told', () => {
  const first = open()
  first.update('settings', settings => ({ ...settings, drafts: { 'a.b': 'Hello' } }))
  first.update('shell', shell => ({ ...shell, fullscreen: true }))
  expect(tellWindows).toHaveBeenLastCalledWith('shell', { ...initialShellState, fullscreen: true })

  const next = open()
  expect(next.get('settings').drafts).toEqual({ 'a.b': 'Hello' })
  expect(next.get('shell')).toEqual(initialShellState)
})

test('an invalid value changes nothing', () => {
  const service = open()
  expect(() => service.set('settings', { ...initialSettings, soundVolume: 101 })).toThrow('soundVolume')
  expect(() => service.set('other', 1)).toThrow('no store other')
  expect(service.get('settings')).toEqual(initialSettings)
  expect(tellWindows).not.toHaveBeenCalled()
})

test('a change that can’t be saved holds for this run, and says so', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const service = open()
  mkdirSync(`${path}.tmp`)
  expect(() => service.set('settings', mine)).toThrow('UNSAVED')
  rmSync(`${path}.tmp`, { recursive: true })
  expect(service.get('settings')).toEqual(mine)
  expect(tellWindows).toHaveBeenCalledWith('settings', mine)
})

test('everybody hears changes in their order, also those that a listener makes', () => {
  const service = open()
  const heard: number[] = []
  service.subscribe('shell', ({ path: route }) => {
    if (route === '/read' && service.get('shell').unread) service.update('shell', shell => ({ ...shell, unread: 0 }))
  })
  const stop = service.subscribe('shell', ({ unread }) => void heard.push(unread))
  service.update('shell', shell => ({ ...shell, unread: 3 }))
  service.update('shell', shell => ({ ...shell, path: '/read' }))
  stop()
  service.update('shell', shell => ({ ...shell, unread: 9 }))
  expect(heard).toEqual([3, 0])
})
