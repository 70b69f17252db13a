import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { closestComposed } from '#kit/core/input/page.ts'
import { guardEdgeSwipes } from './edge-swipe.ts'
import { followKeyboard } from './keyboard-slide.ts'
import { createPointerSheetDriver } from './pointer-sheet-driver.ts'
import { isWithin } from './press-target.ts'
import { createScrollSnapSheetDriver } from './scroll-snap-driver.ts'
import type { SheetDriver, SheetDriverContext } from './sheet-driver.ts'
import { type SheetFocus, watchSheetFocus } from './sheet-focus.ts'
import type { SheetConfig } from './sheet-gesture-state.ts'
import { SheetLayout } from './sheet-layout.ts'
import { sheetDefaults, type SheetOptions } from './sheet-options.ts'
import { ios, type SheetPhysics } from './sheet-physics.ts'
import { closedExtent } from './sheet-side.ts'
import { setStyles } from './sheet-styles.ts'
import { createSheetVariables, type SheetVariables } from './sheet-variables.ts'
import { type SnapPoint, snapIndexOf, type SnapValue } from './snap-points.ts'
import { BELOW_PX } from './snap-track.ts'
import { dimThemeColor, type ThemeColorDimmer } from './theme-color.ts'

const TOUCH_SCREEN = '(hover: none) and (pointer: coarse)'
const SHEETS = '[data-driver="scroll-snap"], [data-driver="pointer"]'
const CONTROLS =
  'a[href], button, label, summary, [role="button"], [role="link"], [role="slider"], [tabindex]:not([tabindex="-1"])'

/** Makes an element a sheet: it comes in from an edge of the window, rests at snap points and can be swiped away. */
export const createSheet = (element: HTMLElement, options: Partial<SheetOptions> & Pick<SheetOptions, 'host'>): Sheet =>
  new Sheet(element, { ...sheetDefaults, ...options })

export class Sheet {
  readonly element: HTMLElement
  readonly #options: SheetOptions
  readonly #layout: SheetLayout
  readonly #driver: SheetDriver
  readonly #variables: SheetVariables
  readonly #focus: SheetFocus
  readonly #stops: readonly (() => void)[]
  #ancestors: readonly HTMLElement[] = []
  #themeColor: ThemeColorDimmer | undefined
  #physics: { readonly given: Partial<SheetPhysics> | undefined; readonly merged: SheetPhysics } | undefined
  #backdropStyles: (() => void) | undefined
  #isCreated = false
  #isDestroyed = false

  constructor(element: HTMLElement, options: SheetOptions) {
    const { host } = options
    this.element = element
    this.#options = options
    const isScrolled = scrollsByItself(options)
    this.#layout = new SheetLayout(element, options, isScrolled ? BELOW_PX : 0)
    const restoreStyles = setStyles(element, {
      'pointer-events': 'auto',
      'overscroll-behavior': isScrolled ? 'auto' : 'contain',
      'will-change': 'translate',
    })
    element.dataset.driver = isScrolled ? 'scroll-snap' : 'pointer'
    this.#variables = createSheetVariables({
      sheet: element,
      backdrop: options.backdrop,
      dimmed: options.hostBackdrop ? host : undefined,
      outlets: options.outlets,
      ancestors: () => this.#ancestors,
      themeColor: () => this.#themeColor,
    })
    this.#driver = (isScrolled ? createScrollSnapSheetDriver : createPointerSheetDriver)(this.#driverContext())
    this.#focus = watchSheetFocus(element, () => this.#driver.isMoving())
    this.#measure()
    const observer = new ResizeObserver(() => this.refresh())
    observer.observe(host)
    observer.observe(element)
    this.#stops = [
      () => observer.disconnect(),
      () => this.#focus.stop(),
      followKeyboard(host, element, () => {
        if (this.#measure()) this.#relayout(true)
        this.#focus.showFocused()
      }),
      options.preventEdgeSwipe() ? guardEdgeSwipes(host, options.backdrop) : () => {},
      restoreStyles,
    ]
    this.#isCreated = true
  }

  get parent(): Sheet | undefined {
    return this.#options.parent()
  }

  open(animate: boolean) {
    if (this.#isDestroyed) return
    const { themeColor, backdrop, snapPoint } = this.#options
    this.#ancestors = ancestorsOf(this)
    this.#measure()
    if (themeColor()) this.#themeColor ??= dimThemeColor(this.element.ownerDocument, this.#config().physics.dim)
    if (animate) this.#variables.apply(closedExtent(this.#layout.side))
    const behind = backdrop()
    if (behind) this.#backdropStyles ??= setStyles(behind, { 'will-change': 'opacity' })
    const point = this.#pointOf(snapPoint()) ?? this.#layout.snapPoints[0]
    if (point) this.#driver.open(point.id, animate)
  }

  close() {
    this.#driver.close()
  }

  snapTo(value: SnapValue, reason: ChangeReason) {
    const point = this.#pointOf(value)
    if (point && point.id !== this.#driver.target()) this.#driver.snapTo(point.id, reason)
  }

  /** Lets the sheet dip towards closing, to say that it doesn't close. */
  nudge() {
    this.#driver.nudge()
  }

  snapPoints(): readonly SnapPoint[] {
    return this.#layout.snapPoints
  }

  /** Where the sheet rests or goes to; null once it closes. */
  target(): SnapValue | null {
    return this.#pointOf(this.#driver.target())?.value ?? null
  }

  /** Whether the page behind can be used while the sheet rests there. */
  isInteractiveAt(value: SnapValue): boolean {
    const index = snapIndexOf(this.#layout.snapPoints, value)
    return index >= 0 && index <= this.#undimmedIndex()
  }

  /** Follows sizes that have changed. */
  refresh() {
    if (!this.#isDestroyed && this.#measure()) this.#relayout(false)
  }

  destroy() {
    if (this.#isDestroyed) return
    for (const stop of this.#stops) stop()
    this.#driver.destroy()
    this.#isDestroyed = true
    this.#variables.destroy()
    this.#backdropStyles?.()
    this.#themeColor?.restore()
    this.#layout.destroy()
    delete this.element.dataset.driver
  }

  #measure(): boolean {
    const hasChanged = this.#layout.measure()
    const { side, snapPoints } = this.#layout
    if (!hasChanged) return false
    const snapExtents = snapPoints.map(({ extent }) => extent)
    this.#variables.configure({ snapExtents, undimmedIndex: this.#undimmedIndex() })
    const tell = () => this.#isDestroyed || this.#options.onLayout({ side, snapPoints })
    // The creating code doesn't have the sheet yet.
    if (this.#isCreated) tell()
    else setTimeout(tell)
    return true
  }

  #relayout(force: boolean) {
    this.#driver.relayout(force, this.#pointOf(this.#options.snapPoint())?.id)
  }

  #undimmedIndex(): number {
    return snapIndexOf(this.#layout.snapPoints, this.#options.modalAbove())
  }

  #pointOf(value: SnapValue | null): SnapPoint | undefined {
    const { snapPoints } = this.#layout
    return snapPoints[snapIndexOf(snapPoints, value)]
  }

  #config(): SheetConfig {
    const { dismissible, expandOnScroll, physics } = this.#options
    const { snapPoints, dimension } = this.#layout
    const given = physics()
    if (!this.#physics || this.#physics.given !== given) this.#physics = { given, merged: { ...ios, ...given } }
    return {
      snapPoints,
      dimension,
      dismissible: dismissible(),
      expandOnScroll: expandOnScroll(),
      physics: this.#physics.merged,
    }
  }

  #driverContext(): SheetDriverContext {
    const { element: sheet } = this
    const { host, canMouseDrag, onSnap, onRest, onDismiss, onDismissAttempt, onDragChange } = this.#options
    return {
      sheet,
      host,
      side: () => this.#layout.side,
      config: () => this.#config(),
      size: () => this.#layout.size,
      owns: target => target instanceof Node && closestComposed(target, SHEETS) === sheet,
      canMouseDrag: canMouseDrag ?? (target => !isWithin(sheet, CONTROLS, target)),
      isInteractive: id => this.isInteractiveAt(id),
      onSnap: (id, reason, event) => {
        const point = this.#pointOf(id)
        if (point) onSnap(point.value, reason, event)
      },
      onRest: id => {
        const point = this.#pointOf(id)
        this.#variables.apply(point?.extent ?? closedExtent(this.#layout.side), { rest: true })
        onRest(point?.value ?? null)
        if (point) this.#focus.rested()
      },
      onDismiss: event => onDismiss?.(event),
      onDismissAttempt,
      onDragChange,
      onFrame: extent => this.#variables.apply(extent),
      onMotion: motion => this.#variables.play(motion),
      onMotionStart: time => this.#variables.sync(time),
    }
  }
}

/** Whether the browser's own scrolling moves the sheet. */
function scrollsByItself({ side, driver, modalAbove, expandOnScroll }: SheetOptions): boolean {
  if (side() !== 'bottom' || driver() === 'pointer') return false
  return (
    driver() === 'scroll-snap' || (modalAbove() === undefined && expandOnScroll() && matchMedia(TOUCH_SCREEN).matches)
  )
}

function ancestorsOf(sheet: Sheet): readonly HTMLElement[] {
  const ancestors: HTMLElement[] = []
  for (let outer = sheet.parent; outer; outer = outer.parent) ancestors.push(outer.element)
  return ancestors
}
