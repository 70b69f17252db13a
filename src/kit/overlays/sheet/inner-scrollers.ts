import { setStyleProperty } from '#kit/core/parts/style-property.ts'

type Scroller = {
  readonly restoreOverscroll: () => void
  unlock?: () => void
}

/** What scrolls inside a sheet that the browser scrolls itself: drags move one or the other. */
export class InnerScrollers {
  readonly #sheet: HTMLElement
  readonly #scrollers = new Map<HTMLElement, Scroller>()
  #isLocked = false

  constructor(sheet: HTMLElement) {
    this.#sheet = sheet
  }

  /** Follows what the page has rendered since. */
  refresh() {
    for (const [element, scroller] of this.#scrollers) {
      if (this.#sheet.contains(element)) continue
      release(scroller)
      this.#scrollers.delete(element)
    }
    const inside = [this.#sheet, ...this.#sheet.querySelectorAll<HTMLElement>('*')]
    for (const element of inside.filter(element => this.#isNew(element))) {
      this.#scrollers.set(element, { restoreOverscroll: setStyleProperty(element, 'overscroll-behavior', 'auto') })
    }
    this.lock(this.#isLocked)
  }

  /** While they are locked, every drag moves the sheet. */
  lock(isLocked: boolean) {
    this.#isLocked = isLocked
    for (const [element, scroller] of this.#scrollers) {
      if (isLocked) scroller.unlock ??= setStyleProperty(element, 'overflow-y', 'hidden')
      else unlock(scroller)
    }
  }

  destroy() {
    for (const scroller of this.#scrollers.values()) release(scroller)
    this.#scrollers.clear()
  }

  #isNew(element: HTMLElement): boolean {
    if (this.#scrollers.has(element) || !/auto|scroll/.test(getComputedStyle(element).overflowY)) return false
    // A popup inside the sheet scrolls for itself.
    const popup = element.closest('[popover]')
    return !popup || popup.contains(this.#sheet)
  }
}

function unlock(scroller: Scroller) {
  scroller.unlock?.()
  scroller.unlock = undefined
}

function release(scroller: Scroller) {
  unlock(scroller)
  scroller.restoreOverscroll()
}
