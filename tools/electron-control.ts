// Runs an application in Electron itself as the stand-in does, `electron control.cjs main.cjs [arguments]`, and takes the
// journeys' commands. What would reach beyond the window, such as a browser or a dialog that waits, is only noted.
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'
import { join, resolve } from 'node:path'
import { app, BrowserWindow, dialog, Menu, type MenuItem, nativeTheme, Notification, shell, Tray } from 'electron'
import type { control } from '#standin'

declare global {
  namespace Electron {
    /** Electron's own starter uses these. */
    interface App {
      setAppPath(path: string): void
      setVersion(version: string): void
    }
  }
}

type Commands = (typeof control)['do']

const noted = {
  answer: undefined as number | undefined,
  badge: 0,
  links: [] as string[],
  messageBoxes: [] as Electron.MessageBoxOptions[],
  notifications: [] as Notification[],
  schemes: [] as string[],
}
const tray: { icon?: Tray; menu?: Menu | null; toolTip?: string } = {}
let popup: Menu | undefined

const windowAt = (index = 0) => {
  const window = BrowserWindow.getAllWindows()[index]
  if (!window) throw new Error(`There is no window ${index}`)
  return window
}

const commands = {
  state: () => ({
    ...noted,
    windows: BrowserWindow.getAllWindows().map(window => ({
      title: window.getTitle(),
      url: window.webContents.getURL(),
      visible: window.isVisible(),
      focused: window.isFocused(),
      minimized: window.isMinimized(),
      maximized: window.isMaximized(),
      fullScreen: window.isFullScreen(),
      bounds: window.getBounds(),
    })),
    menu: itemsOf(Menu.getApplicationMenu()),
    popup: itemsOf(popup),
    tray: tray.icon && { toolTip: tray.toolTip, menu: itemsOf(tray.menu) },
    notifications: noted.notifications.map(({ title, body }) => ({ title, body })),
    debuggingPort: debuggingPort(),
  }),
  quit: () => app.quit(),
  link(url: string) {
    if (process.platform === 'darwin') app.emit('open-url', { preventDefault() {} }, url)
    else app.emit('second-instance', {}, [...process.argv.slice(0, 2), url], process.cwd(), {})
  },
  menu: (...labels: string[]) => click(Menu.getApplicationMenu(), labels),
  tray: (...labels: string[]) => click(tray.menu, labels),
  trayIcon: () => void tray.icon?.emit('click', {}),
  popup(...labels: string[]) {
    const menu = popup
    menu?.closePopup()
    click(menu, labels)
  },
  notification: (index = -1) => void noted.notifications.at(index)?.emit('click', {}),
  close: (index?: number) => windowAt(index).close(),
  resize: (width: number, height: number, index?: number) => windowAt(index).setBounds({ width, height }),
  focus: (index?: number) => windowAt(index).focus(),
  blur: (index?: number) => windowAt(index).blur(),
  crash: (index?: number) => windowAt(index).webContents.forcefullyCrashRenderer(),
  dark: (dark = true) => void (nativeTheme.themeSource = dark ? 'dark' : 'light'),
  set: (given: Parameters<Commands['set']>[0]) => void Object.assign(noted, given),
} satisfies { [Name in keyof Commands]?: unknown }

function click(menu: Menu | null | undefined, [label, ...more]: readonly string[]): void {
  if (label === undefined) return
  const item = menu?.items.find(one => one.label === label && one.visible)
  if (!item?.enabled) throw new Error(`${label} can’t be clicked; there is ${menu?.items.map(one => one.label).join()}`)
  if (more.length > 0) return click(item.submenu, more)
  const window = BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0]
  item.click({}, window, window?.webContents)
}

const itemsOf = (menu: Menu | null | undefined): unknown[] | undefined =>
  menu?.items.filter(item => item.visible).map(item => (item.type === 'separator' ? '—' : look(item)))

const look = ({ type, label, enabled, accelerator, checked, submenu }: MenuItem) => {
  return { label, enabled, accelerator, checked: type === 'checkbox' ? checked : undefined, items: itemsOf(submenu) }
}

/** Chromium writes it there, as it chose the port. */
function debuggingPort(): number {
  try {
    return Number.parseInt(readFileSync(join(app.getPath('userData'), 'DevToolsActivePort'), 'utf8'))
  } catch {
    return 0 // not open yet
  }
}

/** Tells of each call of a method that all objects of a class share. */
function watch<Self extends object>(shared: Self, name: keyof Self, tell: (self: Self, ...args: never[]) => void) {
  const method: unknown = shared[name]
  if (typeof method !== 'function') throw new Error(`Electron has no ${String(name)}`)
  Object.defineProperty(shared, name, {
    value(this: Self, ...args: never[]) {
      tell(this, ...args)
      return Reflect.apply(method, this, args)
    },
  })
}

function noteWhatLeaves() {
  watch(Tray.prototype, 'setContextMenu', (icon, menu: Menu | null) => Object.assign(tray, { icon, menu }))
  watch(Tray.prototype, 'setToolTip', (_, toolTip: string) => (tray.toolTip = toolTip))
  watch(Notification.prototype, 'show', notification => noted.notifications.push(notification))
  watch(Menu.prototype, 'popup', menu => {
    popup = menu
    menu.once('menu-will-close', () => (popup = undefined))
  })
  app.setBadgeCount = count => {
    noted.badge = count ?? 0
    return true
  }
  app.setAsDefaultProtocolClient = scheme => noted.schemes.push(scheme) > 0
  shell.openExternal = async url => void noted.links.push(url)
  dialog.showMessageBox = async (...given: unknown[]) => {
    const box = given.at(-1) as Electron.MessageBoxOptions
    noted.messageBoxes.push(box)
    return { response: noted.answer ?? box.defaultId ?? 0, checkboxChecked: false }
  }
}

function listen() {
  const server = createServer((request, answer) => {
    answer.setHeader('connection', 'close') // a kept connection may end just as the next command comes
    void request.toArray().then(parts => answer.end(JSON.stringify(run(Buffer.concat(parts).toString()))))
  })
  server.listen(0, '127.0.0.1', () => process.send?.((server.address() as AddressInfo).port))
  server.unref()
  process.on('disconnect', () => app.quit()) // the test is gone
}

function run(text: string): { value: unknown } | { error: string } {
  try {
    const [name, ...args] = JSON.parse(text)
    const command: unknown = Object.entries(commands).find(([one]) => one === name)?.[1]
    if (typeof command !== 'function') throw new Error(`Electron has no command ${name}`)
    return { value: command(...args) ?? null }
  } catch (error) {
    return { error: String(error) }
  }
}

/** What Electron does for `electron .`, but no journey touches a person's profile or keychain. */
function settle() {
  const { productName, version } = JSON.parse(readFileSync('package.json', 'utf8'))
  app.setAppPath(process.cwd())
  app.setName(productName)
  app.setVersion(version)
  const { XDG_CONFIG_HOME: profile = app.getPath('appData'), XDG_DOWNLOAD_DIR: downloads } = process.env
  app.setPath('appData', profile)
  app.setPath('userData', join(profile, productName))
  if (downloads) app.setPath('downloads', downloads)
  for (const name of ['use-fake-device-for-media-stream', 'use-mock-keychain']) app.commandLine.appendSwitch(name)
}

settle()
noteWhatLeaves()
if (process.send) listen()
process.argv.splice(1, 1) // the application reads its own arguments
createRequire(import.meta.url)(resolve(process.argv[1] ?? '.'))
