import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { InitialFocus } from './initial-focus.ts'
import type { PopupControllerOptions } from '../popup-controller-options.ts'
import { focusedIn, ReturnFocus } from './return-focus.ts'

/** Notes where the focus was before a popup opened, however the page opens it. */
export class FocusOrigin {
  readonly #options: PopupControllerOptions
  readonly #initialFocus: InitialFocus
  #noted: ReturnFocus | undefined
  /** What had the focus when the page rendered the popup open, until the end of that turn. */
  #before: HTMLElement | undefined

  constructor(options: PopupControllerOptions, initialFocus: InitialFocus) {
    this.#options = options
    this.#initialFocus = initialFocus
  }

  /** What was noted last. */
  get noted(): ReturnFocus | undefined {
    return this.#noted
  }

  /** Says that the page is rendering the popup open. Until that is shown, `autoFocus` or a removal may move the focus. */
  rendering() {
    if (typeof document === 'undefined') return
    this.#before ??= focusedIn(document)
    queueFlush(this.#forget)
  }

  note(document: Document, content?: HTMLElement): ReturnFocus {
    const { trigger, returnTrigger = trigger } = this.#options
    const focused = focusedIn(document)
    const previous = focused && !content?.contains(focused) ? focused : this.#before
    this.#noted = new ReturnFocus(previous, { trigger, returnTrigger }, this.#initialFocus.wasOpenedBy)
    return this.#noted
  }

  /** What has the focus inside the content already, by `autoFocus`, doesn't get it back. */
  outside(content: HTMLElement): ReturnFocus {
    const noted = this.#noted
    return noted && !content.contains(noted.previous ?? null) ? noted : this.note(content.ownerDocument, content)
  }

  readonly #forget = () => {
    this.#before = undefined
  }
}
