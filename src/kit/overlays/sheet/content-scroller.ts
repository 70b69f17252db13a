import { scrollAreaBy } from './scroll-area.ts'
import type { SheetSide } from './sheet-side.ts'

/** What is left of a fling's speed after a millisecond, and the speed at which it stops. */
const DECAY = 0.998
const SLOWEST_PX_PER_MS = 0.01

/** Scrolls the content of a sheet as far as a gesture hands it over, once a frame. */
export class ContentScroller {
  /** What scrolls: the content last seen under the pointer. */
  area: HTMLElement | undefined
  readonly #side: () => SheetSide
  #delta = 0
  #fling: { readonly velocity: number; readonly startTime: number; distance: number } | undefined

  constructor(side: () => SheetSide) {
    this.#side = side
  }

  scroll(delta: number) {
    this.#delta += delta
  }

  fling(velocity: number) {
    this.#fling = { velocity, startTime: performance.now(), distance: 0 }
  }

  stop() {
    this.#fling = undefined
    this.#delta = 0
  }

  /** Scrolls what is due; true while a fling goes on. */
  advance(time: number): boolean {
    const fling = this.#fling
    if (fling) {
      const left = DECAY ** Math.max(0, time - fling.startTime)
      const distance = (fling.velocity * (left - 1)) / Math.log(DECAY)
      this.#delta += distance - fling.distance
      fling.distance = distance
      if (Math.abs(fling.velocity * left) < SLOWEST_PX_PER_MS) this.#fling = undefined
    }
    if (this.area && this.#delta !== 0) {
      const rest = this.#delta - scrollAreaBy(this.area, this.#side(), this.#delta)
      // Browsers scroll by whole pixels of the screen. Anything more than that is beyond the end.
      this.#delta = Math.abs(rest) < 1 ? rest : 0
    }
    return this.#fling !== undefined
  }
}
