import { originOf } from '../addresses.ts'
import { strictClass } from '../strict.ts'

type Offered = 'frameTreeNodeId' | 'origin' | 'parent' | 'processId' | 'routingId' | 'url'

/** The main frame of a page. Other frames have no bridge, so the application never meets them. */
export class WebFrame implements Pick<Electron.WebFrameMain, Offered> {
  readonly parent = null
  readonly routingId = 1
  readonly processId: number
  readonly frameTreeNodeId: number
  readonly #getUrl: () => string

  constructor(id: number, getUrl: () => string) {
    this.processId = id
    this.frameTreeNodeId = id
    this.#getUrl = getUrl
  }

  get url() {
    return this.#getUrl()
  }

  get origin() {
    return originOf(this.url)
  }

  get top() {
    return this
  }
}
strictClass(WebFrame)
