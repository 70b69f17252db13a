import { EventEmitter } from 'node:events'
import { app } from '../app/app.ts'
import { HEADED } from '../browser/chromium.ts'
import { goesAhead } from '../refusable.ts'
import { markDestroyed, strictClass } from '../strict.ts'
import { nativeTheme } from '../system/native-theme.ts'
import { focusedWindow, openWindows } from './open-windows.ts'
import type { Page } from './page.ts'
import { firstBounds, outline, place, type Placement, placementEvents, readPlacement } from './placement.ts'
import { WebContents } from './web-contents.ts'

type Offered =
  | 'blur'
  | 'close'
  | 'destroy'
  | 'focus'
  | 'getBounds'
  | 'getNormalBounds'
  | 'getTitle'
  | 'hide'
  | 'id'
  | 'isDestroyed'
  | 'isFocused'
  | 'isFullScreen'
  | 'isMaximized'
  | 'isMinimized'
  | 'isVisible'
  | 'loadURL'
  | 'maximize'
  | 'minimize'
  | 'restore'
  | 'setBackgroundColor'
  | 'setBounds'
  | 'setFullScreen'
  | 'setTitle'
  | 'setTitleBarOverlay'
  | 'show'
  | 'unmaximize'

let made = 0

export class BrowserWindow extends EventEmitter implements Pick<Electron.BrowserWindow, Offered> {
  static getAllWindows = () => [...openWindows]
  static getFocusedWindow = () => focusedWindow() ?? null
  static fromId = (id: number) => [...openWindows].find(window => window.id === id) ?? null
  static fromWebContents = (contents: WebContents) =>
    [...openWindows].find(window => window.webContents === contents) ?? null

  readonly #id = ++made
  readonly #contents: WebContents
  #placement: Placement
  #focused = false
  #title: string
  /** The person closed the browser's window, but the application kept its own. */
  #lost = false

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super()
    const { show = true, fullscreen = false, title = app.name, webPreferences = {} } = options
    const bounds = firstBounds(options)
    this.#placement = { bounds, hidden: !show, minimized: false, maximized: false, fullScreen: fullscreen }
    this.#title = title
    this.#contents = new WebContents(webPreferences, {
      opened: page => {
        place(page, this.#placement)
        applyTheme(page)
      },
      closed: () => this.#closedByPerson(),
      focused: () => this.#movedByPerson(() => this.#takeFocus()),
      blurred: () => this.#movedByPerson(() => this.blur()),
      moved: () => this.#movedByPerson(),
      titled: pageTitle => {
        this.#contents.changeTitle(pageTitle)
        if (goesAhead(this, 'page-title-updated', pageTitle, true)) this.#title = pageTitle
      },
    })
    openWindows.add(this)
    app.emit('browser-window-created', {}, this)
    if (show) this.#takeFocus()
  }

  get id() {
    return this.#id
  }

  get webContents() {
    return this.#contents
  }

  loadURL(url: string) {
    return this.#contents.loadURL(url)
  }

  close() {
    if (goesAhead(this, 'close')) this.#end({ closes: true })
    else app.stay()
  }

  destroy() {
    this.#end()
  }

  #end(way = {}) {
    if (!openWindows.delete(this)) return
    this.#contents.destroy(way)
    markDestroyed(this)
    this.emit('closed')
    app.windowClosed()
  }

  isDestroyed() {
    return false
  }

  isVisible() {
    return !this.#placement.hidden
  }

  isFocused() {
    return this.#focused
  }

  isMinimized() {
    return this.#placement.minimized
  }

  isMaximized() {
    return this.#placement.maximized
  }

  isFullScreen() {
    return this.#placement.fullScreen
  }

  getNormalBounds() {
    return { ...this.#placement.bounds }
  }

  getBounds() {
    return { ...outline(this.#placement) }
  }

  setBounds(bounds: Partial<Electron.Rectangle>) {
    this.#change({ bounds: { ...this.#placement.bounds, ...bounds } })
  }

  show() {
    if (this.#lost) void this.#contents.loadURL(this.#contents.getURL())
    this.#lost = false
    this.#change({ hidden: false })
    this.focus()
  }

  hide() {
    this.#change({ hidden: true })
  }

  minimize() {
    this.#change({ minimized: true })
  }

  restore() {
    this.#change({ minimized: false })
  }

  maximize() {
    this.#change({ maximized: true, minimized: false, hidden: false })
  }

  unmaximize() {
    this.#change({ maximized: false })
  }

  setFullScreen(fullScreen: boolean) {
    this.#change({ fullScreen })
  }

  focus() {
    if (this.#placement.hidden || this.#placement.minimized) return
    this.#takeFocus()
    this.#contents.withPage(page => page.tell('Page.bringToFront'))
  }

  blur() {
    if (!this.#focused) return
    this.#focused = false
    this.#tellPage('blur')
    this.emit('blur', {})
    app.emit('browser-window-blur', {}, this)
  }

  getTitle() {
    return this.#title
  }

  setTitle(title: string) {
    this.#title = title
  }

  /** The browser draws no frame that could take the colours. */
  setBackgroundColor() {}
  setTitleBarOverlay() {}

  #change(change: Partial<Placement>) {
    const before = this.#placement
    const events = this.#accept({ ...before, ...change })
    if (events.length === 0) return
    this.#contents.withPage(page => place(page, this.#placement, before))
    const { hidden, minimized } = this.#placement
    if (hidden || minimized) this.blur()
    if (events.some(event => VISIBILITY.has(event))) this.#tellPage('standin-visibility', !hidden && !minimized)
    for (const event of events) this.emit(event, {})
  }

  /** Only on a screen a person moves the browser's window itself. */
  #movedByPerson(also = () => {}) {
    if (!HEADED || this.#placement.hidden) return
    also()
    this.#contents.withPage(async page => {
      const placement = await readPlacement(page, this.#placement)
      for (const event of this.#accept(placement)) this.emit(event, {})
    })
  }

  #accept(placement: Placement): string[] {
    const events = placementEvents(this.#placement, placement)
    this.#placement = placement
    return events
  }

  /** The application may keep its window: then it counts as hidden, and its page loads again when it is shown. */
  #closedByPerson() {
    if (!openWindows.has(this)) return
    this.close()
    if (!openWindows.has(this)) return
    this.#lost = true
    this.hide()
    console.log('The application goes on in its tray, which has no place here. Press Ctrl+C to end it.')
  }

  #takeFocus() {
    if (this.#focused) return
    focusedWindow()?.blur()
    this.#focused = true
    this.#tellPage('focus')
    this.emit('focus', {})
    app.emit('browser-window-focus', {}, this)
  }

  /** On a screen the page knows by itself. */
  #tellPage(event: 'blur' | 'focus' | 'standin-visibility', detail = true) {
    const expression = `dispatchEvent(new CustomEvent('${event}', { detail: ${detail} }))`
    if (!HEADED) this.#contents.withPage(page => page.tell('Runtime.evaluate', { expression }))
  }
}
strictClass(BrowserWindow)

const VISIBILITY = new Set(['hide', 'minimize', 'restore', 'show'])

function applyTheme(page: Page): void {
  const value = nativeTheme.shouldUseDarkColors ? 'dark' : 'light'
  page.tell('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
}
nativeTheme.on('updated', () => {
  for (const window of openWindows) window.webContents.withPage(applyTheme)
})
