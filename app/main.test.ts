import { app, BrowserWindow, ipcMain } from 'electron'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { control } from '#standin'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import type { Command } from '#bridge/command.ts'
import { initialSettings } from '#bridge/settings.ts'
import type { ShellState } from '#bridge/shell-state.ts'

// The whole main process for Bo, with a window that loads no page.
const backend = await startTestBackend()
const [ann, bo] = [await backend.signUp('ann'), await backend.signUp('bo')]
const { id: garden } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
backend.letIn(garden, bo)
const [general] = (await ann.call(channel, 'list', { serverId: garden })).items
const chat = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })

vi.stubEnv('QUORVEX_BACKEND_URL', backend.url)
vi.stubEnv('QUORVEX_E2E_TOKEN', bo.token)
vi.spyOn(BrowserWindow.prototype, 'loadURL').mockResolvedValue()
const exit = vi.spyOn(app, 'exit').mockReturnValue()
const warn = vi.spyOn(console, 'warn').mockReturnValue()
const handle = vi.spyOn(ipcMain, 'handle')

/** What the page has heard since the test began, and what it knows of the shell. */
const commands: Command[] = []
let shell: ShellState | undefined
const hear = (kind: string, name: string, value: unknown) => {
  const command = kind === 'event' ? (value as Command) : undefined
  if (command?.type === 'leaving') void ask('shell.left')
  else if (command) commands.push(command)
  else if (name === 'shell') shell = value as ShellState
}
/** What the page asks of the main process. */
async function ask(path: string, input?: unknown) {
  const answer = handle.mock.calls.find(([name]) => name === 'rpc')?.[1]
  const senderFrame = { url: 'app://app/main/index.html', origin: 'app://app' }
  const id = BrowserWindow.getAllWindows()[0]?.webContents.id
  return answer?.({ sender: { id, mainFrame: senderFrame }, senderFrame } as never, path, input)
}
const change = (settings: object) =>
  ask('app.setStore', { name: 'settings', value: { ...initialSettings, ...settings } })

const { do: person } = control
const FIRST_MENU = process.platform === 'darwin' ? 'harborloom' : 'File'
const settled = () => new Promise(resolve => setTimeout(resolve))
const labels = (items: readonly ({ label: string } | '—')[] | undefined) =>
  items?.map(item => (item === '—' ? item : item.label))

await import('./entry.ts')
beforeAll(async () => {
  app.on('browser-window-created', (_event, { webContents }) => {
    vi.spyOn(webContents, 'send').mockImplementation(hear)
  })
  person.set({ taken: ['CommandOrControl+Shift+D'] })
  person.ready()
  await settled()
})
beforeEach(() => void commands.splice(0))

test('followed streams don’t take up the connections to the backend', () => {
  expect(app.commandLine.getSwitchValue('ignore-connections-limit')).toBe(new URL(backend.url).hostname)
})

test('a closed window hides, and comes back for what needs it', async () => {
  person.close()
  expect(person.state().windows).toMatchObject([{ visible: false }])
  person.menu(FIRST_MENU, 'Settings…')
  await settled()
  expect(person.state().windows).toMatchObject([{ visible: true }])
  person.link('quorvex://settings/voice')
  person.link('quorvex://channels/a/b/')
  await settled()
  expect(commands).toEqual([
    { type: 'settings', page: 'profile' },
    { type: 'settings', page: 'voice' },
  ])
  expect(shell?.link).toBe('/channels/a/b')
})

test('shortcuts reach the page, also after one that another program holds', async () => {
  const isTaken = '[harborloom] shortcut CommandOrControl+Shift+D is taken by another app'
  expect(warn.mock.calls).toEqual([[isTaken]])
  person.shortcut('CommandOrControl+Shift+E')
  await change({ cameraShortcut: 'Ctrl+Nonsense', muteShortcut: 'Alt+M', drafts: { a: 'b' } })
  person.shortcut('Alt+M')
  expect(commands).toEqual([{ type: 'disconnect' }, { type: 'toggle-mute' }])
  expect(warn.mock.calls.slice(1)).toEqual([[isTaken], ["[harborloom] Ctrl+Nonsense isn't a valid shortcut"]])
  await change({ drafts: {} })
  warn.mockClear()
  await change({ drafts: { a: 'c' } })
  expect(warn).not.toHaveBeenCalled()
})

test('menu and tray follow the voice call', async () => {
  expect(() => person.menu('Voice', 'Mute')).toThrow('disabled')
  await ask('shell.setVoice', { channel: 'Lounge', muted: true, deafened: false })
  expect(labels(person.state().tray?.menu)).toEqual([
    'Open harborloom',
    '—',
    'Voice: Lounge',
    'Unmute',
    'Deafen',
    'Camera',
    'Disconnect',
    '—',
    'Settings…',
    'Quit harborloom',
  ])
  person.menu('Voice', 'Unmute')
  expect(commands).toEqual([{ type: 'toggle-mute' }])
  BrowserWindow.getAllWindows()[0]?.webContents.emit('render-process-gone', {}, { reason: 'clean-exit' })
  expect(shell?.voice).toBeNull()
  expect(person.state().tray?.menu).toHaveLength(4)
})

test('messages are counted and told where the person doesn’t look', async () => {
  const say = (placeId: ChatPlaceId, text: string) => ann.call(message, 'send', { placeId, text })
  const unread = (count: number) => eventually(() => expect(shell?.unread).toBe(count))
  person.focus()
  await say(`channel:${general?.id}`, 'Rain at last')
  await say(chat.placeId, 'Hi')
  await unread(2)
  expect(person.state()).toMatchObject({ badge: 1, notifications: [] })
  expect(labels(person.state().tray?.menu)?.slice(2, 5)).toEqual(['Unread', 'Direct message', 'Garden club'])

  await ask('shell.setPath', `/channels/dms/${chat.id}`)
  expect([shell?.unread, person.state().badge]).toEqual([1, 0])
  person.blur()
  await say(chat.placeId, '2.')
  await say(`channel:${general?.id}`, `Where is [@bo](person:${bo.id})? ||Lost||`)
  await eventually(() => expect(person.state().notifications).toHaveLength(2))
  expect(person.state().notifications).toEqual([
    { title: 'ann', body: '2.' },
    { title: 'Garden club', body: 'ann in #general: Where is @bo? ▮▮▮' },
  ])
  BrowserWindow.getAllWindows()[0]?.minimize()
  expect(shell?.unread).toBe(2)

  person.notification()
  expect(person.state().windows).toMatchObject([{ minimized: false, focused: true }])
  expect(shell).toMatchObject({ link: `/channels/${garden}/${general?.id}`, unread: 1 })
})

test('a call is told as a message is, and shows for as long as it rings', async () => {
  person.blur()
  const before = person.state().notifications.length
  const ring = { chatId: chat.id, at: 1, name: 'Ann' }
  const later = { chatId: 'another', at: 2, name: 'Cy' }
  for (const rings of [[ring], [ring, later]]) await ask('shell.setRings', rings)
  expect(labels(person.state().tray?.menu)).toContain('Ann is calling')
  await ask('shell.setRings', [])
  expect(labels(person.state().tray?.menu)).not.toContain('Ann is calling')
  expect(person.state().notifications.slice(before)).toEqual(
    [ring, later].map(({ name: title }) => ({ title, body: 'Incoming call' })),
  )
})

test('what a closed window showed is forgotten', async () => {
  await ask('shell.setActivity', { kind: 'voice', since: 1 })
  await change({ closeToTray: false })
  person.close()
  expect(person.state()).toMatchObject({ windows: [], badge: 2 })
  person.activate()
  const path = `/channels/dms/${chat.id}`
  await ask('shell.setPath', path) // the new page starts where the last one was
  expect(shell).toMatchObject({ path, activity: null, unread: 1 })
})

test('signing out says when it fails, and leaves nothing behind', async () => {
  const asked = () => person.state().messageBoxes.map(({ message }) => message)
  backend.fault({ path: '/api/auth/sign-out', cut: 'before' })
  person.menu(FIRST_MENU, 'Sign Out')
  await eventually(() => expect(asked()).toEqual(["Couldn't sign out"]))
  expect([commands, shell?.unread]).toEqual([[], 1])
  person.menu(FIRST_MENU, 'Sign Out')
  await eventually(() => expect(commands).toEqual([{ type: 'signed-out' }]))
  expect(shell?.unread).toBe(0)
})

test('quitting closes the window for good', async () => {
  person.quit()
  await eventually(() => expect(exit).toHaveBeenCalledWith(0))
  expect(person.state()).toMatchObject({ windows: [], shortcuts: [] })
})
