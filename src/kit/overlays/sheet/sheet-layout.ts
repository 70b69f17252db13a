import { isRtl } from '#kit/core/input/page.ts'
import type { SheetOptions } from './sheet-options.ts'
import { growsToEdge, isVertical, resolveSide, type SheetSide } from './sheet-side.ts'
import { setStyles } from './sheet-styles.ts'
import { resolveSnapPoints, type SnapPoint } from './snap-points.ts'

type Layout = {
  readonly side: SheetSide
  /** The available size along the way of the sheet, and that of its content. */
  readonly dimension: number
  readonly size: number
  readonly snapPoints: readonly SnapPoint[]
}

/** Smaller changes move nothing. */
const CHANGED_PX = 0.5

/** Places the sheet in its host, and knows how large both are. */
export class SheetLayout {
  readonly #sheet: HTMLElement
  readonly #options: Pick<SheetOptions, 'host' | 'side' | 'snapPoints'>
  /** How much of the host lies outside the window. */
  readonly #hiddenHeight: number
  #styled: { readonly side: SheetSide; readonly restore: () => void } | undefined
  #layout: Layout = { side: 'bottom', dimension: 0, size: 0, snapPoints: [] }

  constructor(sheet: HTMLElement, options: Pick<SheetOptions, 'host' | 'side' | 'snapPoints'>, hiddenHeight: number) {
    this.#sheet = sheet
    this.#options = options
    this.#hiddenHeight = hiddenHeight
    this.#place()
  }

  get side(): SheetSide {
    return this.#layout.side
  }
  get dimension(): number {
    return this.#layout.dimension
  }
  get size(): number {
    return this.#layout.size
  }
  get snapPoints(): readonly SnapPoint[] {
    return this.#layout.snapPoints
  }

  /** Reads all sizes anew; true when the sheet has to be put in its place again. */
  measure(): boolean {
    this.#place()
    const previous = this.#layout
    const { side } = previous
    const { clientWidth, clientHeight, ownerDocument } = this.#options.host
    const height = clientHeight - this.#hiddenHeight
    this.#sheet.style.setProperty('--available-height', `${height}px`)
    this.#sheet.style.setProperty('--available-width', `${clientWidth}px`)
    const dimension = isVertical(side) ? height : clientWidth
    const size = isVertical(side) ? this.#sheet.offsetHeight : this.#sheet.offsetWidth
    const rootFontSize = parseFloat(getComputedStyle(ownerDocument.documentElement).fontSize) || 16
    const snapPoints = resolveSnapPoints(this.#options.snapPoints(), {
      container: dimension,
      content: size,
      rootFontSize,
    })
    this.#layout = { side, dimension, size, snapPoints }
    const isResized = dimension !== previous.dimension || size !== previous.size
    return isResized || !areSamePlaces(snapPoints, previous.snapPoints)
  }

  destroy() {
    this.#styled?.restore()
    this.#sheet.style.removeProperty('--available-height')
    this.#sheet.style.removeProperty('--available-width')
  }

  /** Puts the host's styles on; they depend on the side. */
  #place() {
    const { host } = this.#options
    const side = resolveSide(this.#options.side(), isRtl(host))
    this.#layout = { ...this.#layout, side }
    if (this.#styled?.side === side) return
    this.#styled?.restore()
    this.#styled = { side, restore: setStyles(host, sheetHostStyles(side, isRtl(host))) }
  }
}

const areSamePlaces = (points: readonly SnapPoint[], others: readonly SnapPoint[]) =>
  points.length === others.length &&
  points.every(({ id, extent }, index) => {
    const other = others[index]
    return id === other?.id && Math.abs(extent - other.extent) < CHANGED_PX
  })

function sheetHostStyles(side: SheetSide, rtl: boolean): Readonly<Record<string, string>> {
  const isAtEnd = isVertical(side) ? growsToEdge(side) : growsToEdge(side) !== rtl
  return {
    position: 'fixed',
    inset: '0 0 var(--keyboard-inset, 0px) 0',
    width: 'auto',
    height: 'auto',
    'max-width': 'none',
    'max-height': 'none',
    margin: '0',
    padding: '0',
    border: '0',
    background: 'transparent',
    color: 'inherit',
    overflow: 'visible',
    display: 'flex',
    'flex-direction': isVertical(side) ? 'column' : 'row',
    'justify-content': isAtEnd ? 'flex-end' : 'flex-start',
    'pointer-events': 'none',
  }
}
