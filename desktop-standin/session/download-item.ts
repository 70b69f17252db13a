import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync } from 'node:fs'
import { join, parse } from 'node:path'
import { getPath } from '../app/paths.ts'
import { strictClass } from '../strict.ts'

type Offered =
  | 'cancel'
  | 'getContentDisposition'
  | 'getFilename'
  | 'getMimeType'
  | 'getReceivedBytes'
  | 'getSavePath'
  | 'getState'
  | 'getTotalBytes'
  | 'getURL'
  | 'getURLChain'
  | 'setSavePath'
type State = ReturnType<Electron.DownloadItem['getState']>
type Facts = {
  readonly urls: readonly string[]
  readonly name: string
  readonly type?: string
  readonly disposition?: string
  readonly size?: number
}

export class DownloadItem extends EventEmitter implements Pick<Electron.DownloadItem, Offered> {
  readonly #facts: Facts
  readonly #stop: () => void
  #state: State = 'progressing'
  #received = 0
  #path = ''

  constructor(facts: Facts, stop: () => void) {
    super()
    this.#facts = facts
    this.#stop = stop
  }

  getURL = () => this.#facts.urls.at(-1) ?? ''
  getURLChain = () => [...this.#facts.urls]
  getFilename = () => this.#facts.name
  getMimeType = () => this.#facts.type ?? ''
  getContentDisposition = () => this.#facts.disposition ?? ''
  getTotalBytes = () => this.#facts.size ?? 0
  getReceivedBytes = () => this.#received
  getState = () => this.#state
  getSavePath = () => this.#path

  setSavePath(path: string) {
    this.#path = path
  }

  /** Where a person who agrees with the save dialog puts it. */
  choosePath() {
    if (this.#path) return
    const { name, ext } = parse(this.getFilename())
    const folder = getPath('downloads')
    mkdirSync(folder, { recursive: true })
    for (let count = 0; !this.#path || existsSync(this.#path); count++) {
      this.#path = join(folder, count ? `${name} (${count})${ext}` : `${name}${ext}`)
    }
  }

  cancel() {
    if (this.#state !== 'progressing') return
    this.#stop()
    this.finish('cancelled')
  }

  advance(received: number) {
    this.#received = received
    this.emit('updated', {}, 'progressing')
  }

  finish(state: Exclude<State, 'progressing'>) {
    if (this.#state !== 'progressing') return
    this.#state = state
    this.emit('done', {}, state)
  }
}
strictClass(DownloadItem)
