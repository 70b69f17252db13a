import type { EventEmitter } from 'node:events'
import { fromPage, toPage } from '../addresses.ts'
import { unlessGone } from '../browser/devtools.ts'
import { goesAheadWith } from '../refusable.ts'
import { type LoadError, loadError } from './load-errors.ts'
import { NavigationHistory } from './navigation-history.ts'
import type { Page } from './page.ts'

type Answer = { readonly loaderId?: string; readonly errorText?: string }
type Loading = { readonly document: string; readonly url: string; readonly done: (error?: LoadError) => void }

/** Where a window's page is and how it came there, told as events of its contents. */
export class Navigation {
  readonly history = new NavigationHistory()
  url = ''
  readonly #contents: EventEmitter
  /** Events wait for the history that belongs to them, and for each other. */
  #turn: Promise<void> = Promise.resolve()
  #asked: Promise<Answer> | undefined
  /** The last document that stands for a failed load, which its caller has heard of. */
  #failed = ''
  #loading: Loading | undefined
  #document = ''
  #loaded = ''

  constructor(contents: EventEmitter) {
    this.#contents = contents
  }

  /** Ends when the page has loaded. */
  async load(page: Page, url: string): Promise<void> {
    this.#asked = page.send('Page.navigate', { url: toPage(url) })
    const { loaderId = '', errorText } = await this.#asked
    if (errorText) {
      const error = loadError(errorText, url)
      this.#failed = loaderId
      await this.#inTurn(() => this.#fail(error))
      throw error
    }
    if (!loaderId || loaderId === this.#loaded) return // only the fragment changed, or all is there already
    await new Promise<void>((resolve, reject) => {
      this.#loading = { document: loaderId, url, done: error => (error ? reject(error) : resolve()) }
    })
  }

  /** The page is gone: nobody should wait for it. */
  stop() {
    this.#loading?.done(loadError('ERR_FAILED', this.#loading.url))
    this.#loading = undefined
  }

  mayLeaveFor(url: string): boolean {
    const target = { url: fromPage(url), isMainFrame: true, isSameDocument: false }
    return goesAheadWith(this.#contents, 'will-navigate', target, target.url)
  }

  starts(url: string, isSameDocument: boolean): Promise<void> {
    const details = { url: fromPage(url), isSameDocument, isMainFrame: true }
    return this.#inTurn(() => void this.#contents.emit('did-start-navigation', details))
  }

  navigated(page: Page, document: string, url: string, failed: boolean): Promise<void> {
    if (this.#loading && this.#loading.document !== document) {
      this.#loading.done(loadError('ERR_ABORTED', this.#loading.url))
      this.#loading = undefined
    }
    return this.#inTurn(async () => {
      await this.history.refresh(page)
      this.#document = document
      this.url = fromPage(url)
      if (!failed) return void this.#contents.emit('did-navigate', {}, this.url, -1, '')
      const asked = await this.#asked
      if (document !== asked?.loaderId && document !== this.#failed) this.#fail(loadError('ERR_FAILED', this.url))
    })
  }

  navigatedInPage(page: Page, url: string): Promise<void> {
    return this.#inTurn(async () => {
      await this.history.refresh(page)
      this.url = fromPage(url)
      this.#contents.emit('did-navigate-in-page', {}, this.url, true, 1, 1)
    })
  }

  loaded(): Promise<void> {
    return this.#inTurn(() => {
      this.#loaded = this.#document
      this.#contents.emit('did-finish-load', {})
      if (this.#loading?.document !== this.#loaded) return
      this.#loading.done()
      this.#loading = undefined
    })
  }

  #fail({ errno, code, url }: LoadError) {
    this.#contents.emit('did-fail-load', {}, errno, code, url, true, 1, 1)
  }

  async #inTurn(work: () => void | Promise<void>): Promise<void> {
    const before = this.#turn
    let end = () => {}
    this.#turn = new Promise(resolve => (end = resolve))
    await before
    try {
      await work()
    } catch (error) {
      unlessGone(error)
    } finally {
      end()
    }
  }
}
