import { setTimeout as pause } from 'node:timers/promises'
import { fromPage } from '../addresses.ts'
import { EMPTY_PAGE } from '../browser/relay.ts'
import { strictClass } from '../strict.ts'
import type { Page } from './page.ts'

type Offered =
  | 'canGoBack'
  | 'canGoForward'
  | 'clear'
  | 'getActiveIndex'
  | 'getAllEntries'
  | 'goBack'
  | 'goForward'
  | 'length'
type Entry = { readonly id: number; readonly url: string; readonly title: string }

/** The browser's own history since the first page, as it was at the last navigation. */
export class NavigationHistory implements Pick<Electron.NavigationHistory, Offered> {
  #page: Page | undefined
  #entries: readonly Entry[] = []
  #index = 0

  async refresh(page: Page): Promise<void> {
    const history = await page.send('Page.getNavigationHistory').catch((error: Error) => {
      if (!error.message.includes('Not attached to an active page')) throw error
    })
    if (!history) {
      await pause(5) // the browser is still giving the page to another process
      return this.refresh(page)
    }
    const entries = history.entries.filter(({ url }) => url !== 'about:blank' && !url.startsWith(EMPTY_PAGE))
    this.#index = history.currentIndex - (history.entries.length - entries.length)
    this.#entries = entries
    this.#page = page
  }

  canGoBack = () => this.#index > 0
  canGoForward = () => this.#index < this.#entries.length - 1
  getActiveIndex = () => this.#index
  getAllEntries = () => this.#entries.map(({ url, title }) => ({ url: fromPage(url), title }))
  length = () => this.#entries.length
  clear = () => {
    this.#entries = this.#entries.slice(this.#index, this.#index + 1)
    this.#index = 0
    this.#page?.tell('Page.resetNavigationHistory')
  }
  goBack = () => this.#goTo(this.#index - 1)
  goForward = () => this.#goTo(this.#index + 1)

  #goTo(index: number) {
    const entry = this.#entries[index]
    if (entry) this.#page?.tell('Page.navigateToHistoryEntry', { entryId: entry.id })
  }
}
strictClass(NavigationHistory)
