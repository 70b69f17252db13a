import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { isIOS, prefersReducedMotion } from '#kit/core/input/page.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import { nearestIndex } from './fling-target.ts'
import { InnerScrollers } from './inner-scrollers.ts'
import type { SheetDriver, SheetDriverContext } from './sheet-driver.ts'
import type { SheetGestureState, SheetStop } from './sheet-gesture-state.ts'
import { reduceSheetGesture } from './sheet-gesture.ts'
import { BELOW_PX, SnapTrack } from './snap-track.ts'
import { TrackRun } from './track-run.ts'

const NUDGE_PX = 20
/** After the last scroll event, where the browser doesn't tell of the end. */
const SCROLL_END_MS = 120
/** Some browsers scroll beyond the start while a finger pulls. */
const PULLED_PX = 2

/** Lets the browser move a bottom sheet by its own scrolling, with the momentum and the bounce of the device. */
export const createScrollSnapSheetDriver = (context: SheetDriverContext): SheetDriver =>
  new ScrollSnapSheetDriver(context)

class ScrollSnapSheetDriver implements SheetDriver {
  readonly #context: SheetDriverContext
  readonly #track: SnapTrack
  readonly #run: TrackRun
  readonly #inner: InnerScrollers
  readonly #listening = new AbortController()
  readonly #observer: IntersectionObserver
  readonly #hasScrollEnd: boolean
  #state: SheetGestureState = { phase: 'idle', extent: 0, restingIndex: -1 }
  #target: string | null = null
  #closing: 'close' | 'swipe' | undefined
  #isTouching = false
  #isDragging = false
  /** The scrolling ended under a finger that still lies there. */
  #hasEndedEarly = false
  #unlock: (() => void) | undefined
  #settleTimer: ReturnType<typeof setTimeout> | undefined
  #frame: number | undefined

  constructor(context: SheetDriverContext) {
    const { host, sheet } = context
    this.#context = context
    this.#track = new SnapTrack(host, sheet)
    this.#run = new TrackRun(context, this.#track)
    this.#inner = new InnerScrollers(sheet)
    this.#hasScrollEnd = 'onscrollend' in host
    const options = { passive: true, signal: this.#listening.signal }
    host.addEventListener('scroll', () => this.#scrolled(), options)
    host.addEventListener('scrollend', () => this.#settle(), options)
    host.addEventListener('touchstart', () => this.#touched(), options)
    host.addEventListener('touchend', () => this.#released(), options)
    host.addEventListener('touchcancel', () => this.#released(), options)
    this.#observer = new IntersectionObserver(
      entries => {
        const isGone = entries.at(-1)?.isIntersecting === false
        if (isGone && !this.#run.isRunning && context.config().dismissible) this.#dismiss()
      },
      { root: host, rootMargin: `0px 0px ${isIOS() ? -1 : -1 - BELOW_PX}px 0px` },
    )
    this.#observer.observe(sheet)
  }

  target(): string | null {
    return this.#target
  }

  isMoving(): boolean {
    return this.#run.isRunning || this.#isDragging
  }

  open(id: string, animate: boolean) {
    this.#closing = undefined
    this.#unlock?.()
    this.#target = id
    this.#layout()
    const point = this.#pointOf(id)
    if (!point) return
    if (animate) return this.#run.open(point.extent, this.#restAtTarget)
    this.#run.stop()
    this.#restAt(point)
  }

  close() {
    const wasClosing = this.#closing
    this.#closing = 'close'
    if (wasClosing) return
    this.#target = null
    this.#unlock = setStyleProperty(this.#context.host, 'overflow-y', 'hidden')
    this.#run.close(() => this.#context.onRest(null))
  }

  snapTo(id: string, reason: ChangeReason) {
    const point = this.#pointOf(id)
    if (!point || this.#closing === 'close') return
    this.#closing = undefined
    this.#aimAt(id, reason)
    this.#run.start(this.#run.extent, point.extent, this.#restAtTarget)
  }

  nudge() {
    const point = this.#pointOf(this.#target)
    if (!point || this.#closing || prefersReducedMotion()) return
    this.#run.start(point.extent - NUDGE_PX, point.extent, this.#restAtTarget)
  }

  relayout(_force: boolean, preferred: string | undefined) {
    if (this.#closing || this.#isTouching) return
    const from = this.#run.extent
    const { origin } = this.#track
    const point = this.#pointOf(this.#target) ?? this.#pointOf(preferred) ?? this.#nearest(from)
    this.#layout()
    if (!point) return
    this.#aimAt(point.id, 'content-resize')
    if (!this.#run.isRunning) this.#restAt(point)
    else if (!this.#run.goesTo(point.extent) || this.#track.origin !== origin) this.#run.redirect(from, point.extent)
  }

  destroy() {
    this.#run.stop()
    this.#listening.abort()
    this.#observer.disconnect()
    clearTimeout(this.#settleTimer)
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
    this.#drag(false)
    this.#inner.destroy()
    this.#unlock?.()
    this.#track.destroy()
  }

  #layout() {
    this.#track.layout(this.#context.config())
    this.#inner.refresh()
  }

  #scrolled() {
    if (this.#run.isRunning || this.#closing) return
    if (this.#isTouching) {
      if (this.#track.hasLeftHold) this.#track.release()
      this.#drag(true)
    }
    if (!('ScrollTimeline' in window)) {
      this.#frame ??= requestAnimationFrame(() => {
        this.#frame = undefined
        this.#context.onFrame(this.#track.extent)
      })
    }
    clearTimeout(this.#settleTimer)
    if (!this.#hasScrollEnd && !this.#isTouching) this.#settleSoon()
  }

  #settleSoon() {
    this.#settleTimer = setTimeout(() => this.#settle(), SCROLL_END_MS)
  }

  /** The browser has stopped scrolling. */
  #settle() {
    if (this.#isTouching) {
      this.#hasEndedEarly = true
      return
    }
    if (this.#run.isRunning || this.#closing || this.#target === null) return
    const rest = { type: 'rest', extent: this.#track.extent } as const
    const { state, effects } = reduceSheetGesture(this.#state, rest, this.#context.config())
    this.#state = state
    for (const effect of effects) {
      if (effect.type === 'dismiss') return this.#dismiss()
      if (effect.type === 'snap') this.#aimAt(effect.id, effect.reason)
    }
    this.#restAtTarget()
  }

  #touched() {
    this.#isTouching = true
    this.#hasEndedEarly = false
    if (!this.#run.isRunning || this.#closing) return
    // The finger catches the sheet where it is.
    const { extent } = this.#run
    this.#run.stop()
    this.#track.hold(extent)
    this.#context.onFrame(extent)
    this.#followScrolling()
  }

  #released() {
    this.#isTouching = false
    this.#drag(false)
    if (this.#track.isHeld) {
      this.#track.release()
      const point = this.#nearest(this.#track.extent)
      if (point) this.snapTo(point.id, 'swipe')
      return
    }
    const { config, host, onDismissAttempt } = this.#context
    if (!config().dismissible && host.scrollTop < -PULLED_PX) onDismissAttempt()
    if (this.#hasEndedEarly || !this.#hasScrollEnd) this.#settleSoon()
  }

  #dismiss() {
    if (this.#closing || this.#target === null) return
    this.#closing = 'swipe'
    this.#target = null
    this.#context.onDismiss()
  }

  #drag(isDragging: boolean) {
    if (this.#isDragging === isDragging) return
    this.#isDragging = isDragging
    this.#context.onDragChange(isDragging)
  }

  #aimAt(id: string, reason: ChangeReason) {
    if (id === this.#target) return
    this.#target = id
    this.#context.onSnap(id, reason)
  }

  readonly #restAtTarget = () => {
    const point = this.#pointOf(this.#target)
    if (point) this.#restAt(point)
  }

  #restAt({ id, extent }: SheetStop) {
    const { config, host, isInteractive, onRest } = this.#context
    const { snapPoints } = config()
    const restingIndex = snapPoints.findIndex(point => point.id === id)
    this.#state = { phase: 'idle', extent, restingIndex }
    this.#track.scrollTo(extent)
    host.style.pointerEvents = isInteractive(id) ? 'none' : 'auto'
    this.#inner.lock(restingIndex < snapPoints.length - 1)
    onRest(id)
    this.#followScrolling()
  }

  #followScrolling() {
    if (!('ScrollTimeline' in window)) return
    const timeline = new ScrollTimeline({ source: this.#context.host, axis: 'block' })
    this.#context.onMotion({ type: 'timeline', timeline, extentAt: this.#track.extentAt })
  }

  #nearest(extent: number): SheetStop | undefined {
    const { snapPoints } = this.#context.config()
    const extents = snapPoints.map(point => point.extent)
    return snapPoints[nearestIndex(extents, extent)]
  }

  #pointOf(id: string | null | undefined): SheetStop | undefined {
    return this.#context.config().snapPoints.find(point => point.id === id)
  }
}
