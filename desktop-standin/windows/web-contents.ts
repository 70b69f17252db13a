import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import { app } from '../app/app.ts'
import { unlessGone } from '../browser/devtools.ts'
import type { ToPage } from '../page/bridge-world.ts'
import { wire } from '../page/wire.ts'
import { downloadUrl } from '../session/download-url.ts'
import { followDownloads } from '../session/page-downloads.ts'
import { applyPermissions } from '../session/permissions.ts'
import { defaultSession } from '../session/session.ts'
import { markDestroyed, strictClass } from '../strict.ts'
import { hearPage, type PageNews } from './hear-page.ts'
import { Navigation } from './navigation.ts'
import { openPage, type Page } from './page.ts'
import { WebFrame } from './web-frame.ts'

export type EditCommand = 'copy' | 'cut' | 'delete' | 'paste' | 'pasteAndMatchStyle' | 'redo' | 'selectAll' | 'undo'

type Offered =
  | 'downloadURL'
  | 'executeJavaScript'
  | 'getTitle'
  | 'getURL'
  | 'getZoomLevel'
  | 'id'
  | 'isCrashed'
  | 'isDestroyed'
  | 'loadURL'
  | 'reload'
  | 'reloadIgnoringCache'
  | 'send'
  | 'setWindowOpenHandler'
  | 'setZoomLevel'
  | EditCommand
type OpenHandler = (details: Electron.HandlerDetails) => Electron.WindowOpenHandlerResponse
type Owner = PageNews & { opened: (page: Page) => void; closed: () => void }

const { write } = wire()
let made = 0

export class WebContents extends EventEmitter implements Pick<Electron.WebContents, Offered> {
  readonly #id = ++made
  readonly #preferences: Electron.WebPreferences
  readonly #owner: Owner
  readonly #navigation = new Navigation(this)
  readonly #frame = new WebFrame(this.#id, () => this.#navigation.url)
  #page: Promise<Page> | undefined
  #openHandler: OpenHandler | undefined
  #title = ''
  #zoomLevel = 0
  #crashed = false

  constructor(preferences: Electron.WebPreferences, owner: Owner) {
    super()
    this.#preferences = preferences
    this.#owner = owner
    app.emit('web-contents-created', {}, this)
  }

  get id() {
    return this.#id
  }

  get session() {
    return defaultSession
  }

  get mainFrame() {
    return this.#frame
  }

  get focusedFrame() {
    return this.#frame
  }

  get navigationHistory() {
    return this.#navigation.history
  }

  getURL() {
    return this.#navigation.url
  }

  getTitle() {
    return this.#title
  }

  isCrashed() {
    return this.#crashed
  }

  isDestroyed() {
    return false
  }

  async loadURL(url: string) {
    this.#page ??= this.#open()
    const page = await this.#page
    applyPermissions(page.browser, this, url)
    await this.#navigation.load(page, url)
  }

  reload() {
    this.#reload()
  }

  reloadIgnoringCache() {
    this.#reload({ ignoreCache: true })
  }

  send(channel: string, ...args: unknown[]) {
    this.post({ kind: 'message', channel, args })
  }

  async executeJavaScript(expression: string): Promise<unknown> {
    const answer = await (await this.#page)?.send('Runtime.evaluate', { expression, returnByValue: true })
    return answer?.result.value
  }

  setWindowOpenHandler(handler: OpenHandler) {
    this.#openHandler = handler
  }

  downloadURL(url: string, { headers = {} }: Electron.DownloadURLOptions = {}) {
    void downloadUrl(this, url, headers)
  }

  getZoomLevel() {
    return this.#zoomLevel
  }

  setZoomLevel(level: number) {
    this.#zoomLevel = level
    const expression = `document.documentElement.style.zoom = ${1.2 ** level}`
    this.withPage(page => page.tell('Runtime.evaluate', { expression }))
  }

  copy = () => this.#edit('copy')
  cut = () => this.#edit('cut')
  delete = () => this.#edit('delete')
  paste = () => this.#edit('paste')
  pasteAndMatchStyle = () => this.#edit('pasteAndMatchStyle')
  redo = () => this.#edit('redo')
  selectAll = () => this.#edit('selectAll')
  undo = () => this.#edit('undo')

  /** What the stand-in's other parts need of the browser. Nothing happens before the first load. */
  withPage(act: (page: Page) => void | Promise<void>) {
    void this.#page?.then(act).catch(unlessGone)
  }

  post(message: ToPage) {
    const text = write(message)
    this.withPage(page => page.post(text))
  }

  askForWindow(details: Pick<Electron.HandlerDetails, 'disposition' | 'frameName' | 'url'>) {
    const referrer = { url: this.getURL(), policy: 'strict-origin-when-cross-origin' } as const
    const answer = this.#openHandler?.({ ...details, features: '', referrer })
    if (answer?.action !== 'deny') throw new Error('The desktop stand-in opens no windows for pages')
  }

  changeTitle(title: string) {
    this.#title = title
    this.emit('page-title-updated', {}, title, true)
  }

  /** A page that closes may still say goodbye. A destroyed one runs not one line more. */
  destroy({ closes = false } = {}) {
    this.#navigation.stop()
    this.withPage(async page => {
      if (!closes) await page.send('Emulation.setScriptExecutionDisabled', { value: true })
      page.browser.tell('Target.closeTarget', { targetId: page.id })
    })
    markDestroyed(this)
    this.emit('destroyed')
  }

  /** While the first page is on its way, the browser would load the window's empty one in its place. */
  #reload(options = {}) {
    if (this.getURL()) this.withPage(page => page.tell('Page.reload', options))
  }

  #edit(command: EditCommand) {
    this.withPage(page => page.tell('Input.dispatchKeyEvent', { type: 'keyDown', commands: [command] }))
  }

  async #open(): Promise<Page> {
    const { preload, additionalArguments = [] } = this.#preferences
    const files = [...defaultSession.bridges(), ...(preload ? [preload] : [])]
    const bridges = files.map(file => readFileSync(file, 'utf8'))
    const page = await openPage(bridges, additionalArguments, {
      message: text => void hearPage(this, this.#owner, text),
      starts: (url, isSameDocument) => void this.#navigation.starts(url, isSameDocument),
      navigated: (document, url, failed) => {
        this.#crashed = false
        void this.#navigation.navigated(page, document, url, failed)
      },
      navigatedInPage: url => void this.#navigation.navigatedInPage(page, url),
      loaded: () => void this.#navigation.loaded(),
      mayLeaveFor: url => this.#navigation.mayLeaveFor(url),
      crashed: () => {
        if (this.isDestroyed()) return // a window that closes may take a crashing page with it
        this.#crashed = true
        this.#navigation.stop()
        const details = { reason: 'crashed', exitCode: 5 }
        this.emit('render-process-gone', {}, details)
        app.emit('render-process-gone', {}, this, details)
      },
      closed: () => {
        this.#page = undefined
        this.#owner.closed()
      },
    })
    followDownloads(page, this)
    this.#owner.opened(page)
    return page
  }
}
strictClass(WebContents)
