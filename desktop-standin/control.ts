import { app } from './app/app.ts'
import { debuggingPort } from './browser/chromium.ts'
import { desktop } from './desktop.ts'
import { autoUpdater } from './system/auto-updater.ts'
import { pressShortcut, registeredShortcuts } from './system/global-shortcut.ts'
import { clickItem, Menu, openPopup } from './system/menu.ts'
import { nativeTheme } from './system/native-theme.ts'
import { powerMonitor } from './system/power-monitor.ts'
import { screen } from './system/screen.ts'
import { openWindows } from './windows/open-windows.ts'

type Settable = Pick<typeof desktop, 'access' | 'answer' | 'sources' | 'taken'> & {
  readonly displays: readonly Electron.Rectangle[]
}

/** What a person or the system does to the application. A window is meant by its place among the open ones. */
const commands = {
  state,
  /** The system lets the application begin. The start script does this itself, a test may. */
  ready: () => app.begin(),
  quit: () => app.quit(),
  activate: () => void app.emit('activate', {}, openWindows.size > 0),
  link(url: string) {
    if (process.platform === 'darwin') app.emit('open-url', { preventDefault() {} }, url)
    else app.emit('second-instance', {}, [...process.argv.slice(0, 2), url], process.cwd(), {})
  },

  menu: (...labels: string[]) => clickItem(Menu.getApplicationMenu(), labels),
  tray: (...labels: string[]) => clickItem(desktop.tray?.menu, labels),
  trayIcon: () => void desktop.tray?.emit('click', {}),
  /** The menu closes before its item is clicked, as on most systems. */
  popup(...labels: string[]) {
    const menu = openPopup()
    if (!menu) throw new Error('No menu is open')
    menu.closePopup()
    if (labels.length > 0) clickItem(menu, labels)
  },
  shortcut: pressShortcut,
  notification(index = -1) {
    const notification = desktop.notifications.at(index)
    if (!notification) throw new Error('There is no such notification')
    notification.emit('click', {})
  },

  close: (index = 0) => windowAt(index).close(),
  resize: (width: number, height: number, index = 0) => windowAt(index).setBounds({ width, height }),
  focus: (index = 0) => windowAt(index).focus(),
  blur: (index = 0) => windowAt(index).blur(),
  crash: (index = 0) => windowAt(index).webContents.withPage(page => page.tell('Page.crash')),

  idle: (seconds: number) => void (desktop.idleSeconds = seconds),
  dark: (dark = true) => nativeTheme.turnSystem(dark),
  /** The computer sleeps, wakes or is locked: an event of `powerMonitor`. */
  power: (event: 'lock-screen' | 'resume' | 'suspend' | 'unlock-screen') => void powerMonitor.emit(event, {}),
  /** What the system's updater finds: one of its events with its arguments. */
  update: (event: string, ...args: unknown[]) => void autoUpdater.emit(event, ...args),
  set({ displays, ...rest }: Partial<Settable>) {
    if (displays) screen.connect(displays)
    Object.assign(desktop, rest)
  },
}

/** In a test: `control.do.menu('File', 'Settings…')`. */
export const control = { do: commands }

function windowAt(index: number) {
  const window = [...openWindows][index]
  if (!window) throw new Error(`There is no window ${index}, only ${openWindows.size}`)
  return window
}

/** What a person would see. */
function state() {
  const { badge, feed, links, messageBoxes, notifications, openAtLogin, schemes, tray } = desktop
  return {
    windows: [...openWindows].map(window => ({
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
    popup: itemsOf(openPopup()),
    tray: tray && { icon: tray.icon, title: tray.title, toolTip: tray.toolTip, menu: itemsOf(tray.menu) },
    shortcuts: registeredShortcuts(),
    notifications: notifications.map(({ title, body }) => ({ title, body })),
    badge,
    links: [...links],
    messageBoxes: [...messageBoxes],
    openAtLogin,
    schemes: [...schemes],
    feed,
    debuggingPort: debuggingPort(),
  }
}

type Item = { label: string; enabled: boolean; accelerator?: string; checked?: boolean; items?: (Item | '—')[] }

/** A separator is a dash. */
function itemsOf(menu: Menu | null | undefined): (Item | '—')[] | undefined {
  return menu?.items
    .filter(item => item.visible)
    .map(({ type, label, enabled, accelerator, checked, submenu }) => {
      if (type === 'separator') return '—'
      const more = { accelerator: accelerator ?? undefined, checked: type === 'checkbox' ? checked : undefined }
      return { label, enabled, ...more, items: itemsOf(submenu) }
    })
}
