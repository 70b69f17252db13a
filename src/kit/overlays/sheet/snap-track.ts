import type { SheetConfig } from './sheet-gesture-state.ts'
import { closedExtent } from './sheet-side.ts'
import { setStyles } from './sheet-styles.ts'

/** The host reaches so far below the window, where a closed sheet lies. */
export const BELOW_PX = -closedExtent('bottom')
/** How far the sheet can be pulled above its largest snap point. */
const ABOVE_PX = 24

const HOST_STYLES = {
  inset: `0 0 calc(var(--keyboard-inset, 0px) - ${BELOW_PX}px) 0`,
  display: 'block',
  'overflow-y': 'scroll',
  'overflow-x': 'hidden',
  'scroll-snap-type': 'y mandatory',
  'scrollbar-width': 'none',
  'overscroll-behavior': 'contain',
  'pointer-events': 'auto',
}
const SHEET_STYLES = { position: 'absolute', left: '0', right: '0' }

/** Turns the host of a bottom sheet into a scroller: the further it is scrolled, the more it shows of the sheet. */
export class SnapTrack {
  readonly #host: HTMLElement
  readonly #sheet: HTMLElement
  readonly #restores: readonly (() => void)[]
  #markers: readonly HTMLElement[] = []
  #held: { readonly marker: HTMLElement; readonly position: number } | undefined
  /** The extent when nothing is scrolled. */
  origin = 0
  #largest = 0

  constructor(host: HTMLElement, sheet: HTMLElement) {
    this.#host = host
    this.#sheet = sheet
    this.#restores = [setStyles(host, HOST_STYLES), setStyles(sheet, SHEET_STYLES)]
  }

  /** Puts up markers at which the browser stops scrolling. */
  layout({ snapPoints, dismissible }: SheetConfig) {
    const { clientHeight } = this.#host
    const extents = snapPoints.map(({ extent }) => extent)
    this.#largest = extents.at(-1) ?? 0
    this.origin = dismissible ? -BELOW_PX : (extents[0] ?? 0)
    this.#sheet.style.top = `${clientHeight - BELOW_PX - this.origin}px`
    for (const marker of this.#markers) marker.remove()
    this.#markers = [
      ...(dismissible ? [this.#mark(0, 'start')] : []),
      ...extents.map(extent => this.#mark(extent - this.origin, 'start')),
      // Gives the host its scroll height.
      this.#mark(this.#range + clientHeight - 1, 'none'),
    ]
  }

  get extent(): number {
    return Math.min(this.#host.scrollTop + this.origin, this.#largest)
  }

  /** The extent at a part of the whole way, from 0 to 1. */
  readonly extentAt = (progress: number): number => Math.min(this.#largest, progress * this.#range + this.origin)

  scrollTo(extent: number) {
    this.#host.scrollTop = Math.max(0, extent - this.origin)
  }

  /** Keeps the sheet where a finger caught it, although no snap point is there. */
  hold(extent: number) {
    this.release()
    const position = Math.max(0, extent - this.origin)
    this.#held = { marker: this.#mark(position, 'start'), position }
    this.#host.scrollTop = position
  }

  get isHeld(): boolean {
    return this.#held !== undefined
  }

  /** Whether the finger has moved on since. */
  get hasLeftHold(): boolean {
    return this.#held !== undefined && Math.abs(this.#host.scrollTop - this.#held.position) > 1
  }

  release() {
    this.#held?.marker.remove()
    this.#held = undefined
  }

  destroy() {
    this.release()
    for (const marker of this.#markers) marker.remove()
    this.#sheet.style.removeProperty('top')
    for (const restore of this.#restores) restore()
  }

  get #range(): number {
    return this.#largest + ABOVE_PX - this.origin
  }

  #mark(top: number, align: 'start' | 'none'): HTMLElement {
    const marker = this.#host.ownerDocument.createElement('div')
    marker.setAttribute('aria-hidden', 'true')
    marker.style.cssText = `position: absolute; left: 0; width: 1px; height: 1px; top: ${top}px; scroll-snap-align: ${align}; pointer-events: none`
    return this.#host.appendChild(marker)
  }
}
