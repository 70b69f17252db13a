import { isDragStart } from '#kit/behaviours/pointer-drag.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { prefersReducedMotion } from '#kit/core/input/page.ts'
import { ContentScroller } from './content-scroller.ts'
import { nearestIndex } from './fling-target.ts'
import { onSecondFrame, openingStart, planGlide, playGlide } from './glide.ts'
import { isWithin } from './press-target.ts'
import type { SheetDriver, SheetDriverContext } from './sheet-driver.ts'
import type { SettleEffect, SheetEffect, SheetEvent, SheetGestureState } from './sheet-gesture-state.ts'
import { reduceSheetGesture } from './sheet-gesture.ts'
import { followPresses } from './sheet-presses.ts'
import { closedExtent, translateBy } from './sheet-side.ts'
import { followTouches } from './sheet-touches.ts'

/** Where a press is about text, a control of its own, or what the page says. */
const NO_DRAG = 'input, textarea, select, [contenteditable]:not([contenteditable="false"]), [data-drawer-no-drag]'
/** Closer than this to a place, the sheet is there. */
const AT_PX = 0.5

/** Moves a sheet by `translate` as fingers and pointers drag it; works for every side and device. */
export const createPointerSheetDriver = (context: SheetDriverContext): SheetDriver => new PointerSheetDriver(context)

export class PointerSheetDriver implements SheetDriver {
  readonly context: SheetDriverContext
  readonly content: ContentScroller
  state: SheetGestureState = { phase: 'idle', extent: 0, restingIndex: -1 }
  /** The last press that the sheet saw, whatever came of it. */
  lastPress: PointerEvent | undefined
  readonly #stops: readonly (() => void)[]
  #target: string | null = null
  #closing: 'close' | 'swipe' | undefined
  /** The extent that the element shows, and the one that it gets with the next frame. */
  #extent = 0
  #nextExtent: number | undefined
  #frame: number | undefined
  #animation: Animation | undefined
  #cancelStart: (() => void) | undefined

  constructor(context: SheetDriverContext) {
    this.context = context
    this.content = new ContentScroller(context.side)
    this.#stops = [followTouches(this), followPresses(this)]
  }

  target(): string | null {
    return this.#target
  }

  isMoving(): boolean {
    return this.state.phase !== 'idle'
  }

  /** Whether a press there may move the sheet. */
  accepts(target: EventTarget | null): boolean {
    const { sheet, owns } = this.context
    const isTaken = this.lastPress !== undefined && isDragStart(this.lastPress)
    return !this.#closing && !isTaken && owns(target) && !isWithin(sheet, NO_DRAG, target)
  }

  dispatch(event: SheetEvent, cause?: Event) {
    const { state, effects } = reduceSheetGesture(this.state, event, this.context.config())
    const time = 'time' in event ? event.time : performance.now()
    this.#become(state)
    for (const effect of effects) this.#play(effect, time, cause)
  }

  open(id: string, animate: boolean) {
    this.#closing = undefined
    this.#target = id
    this.#stopAnimation()
    const index = this.#indexOf(id)
    if (!animate && index >= 0) {
      this.#restAt(index)
      this.context.onRest(id)
      return
    }
    this.#become({ phase: 'idle', extent: 0, restingIndex: -1 })
    this.#apply(closedExtent(this.context.side()))
    this.dispatch({ type: 'snap-to', time: openingStart(), id, reason: 'imperative' })
    const animation = this.#animation
    if (!animation) return
    this.#cancelStart = onSecondFrame(time => {
      if (this.state.phase !== 'settling') return
      animation.startTime = time
      this.state = { ...this.state, startTime: time }
      this.context.onMotionStart(time)
    })
  }

  close() {
    const wasClosing = this.#closing
    this.#closing = 'close'
    if (!wasClosing) this.dispatch({ type: 'close', time: performance.now() })
  }

  snapTo(id: string, reason: ChangeReason) {
    if (this.#closing === 'close') return
    this.#closing = undefined
    this.#settleAt(id, reason)
  }

  nudge() {
    if (!this.#closing && !prefersReducedMotion()) this.dispatch({ type: 'nudge', time: performance.now() })
  }

  relayout(force: boolean, preferred: string | undefined) {
    const { phase } = this.state
    if (this.#closing || this.#target === null || phase === 'pending' || phase === 'dragging') {
      return this.#apply(this.#nextExtent ?? this.#extent)
    }
    const { snapPoints } = this.context.config()
    const known = [this.#target, preferred].map(id => this.#indexOf(id)).find(index => index >= 0)
    const extents = snapPoints.map(point => point.extent)
    const index = known ?? nearestIndex(extents, this.#extent)
    const point = snapPoints[index]
    if (!point) return
    if (phase === 'idle') {
      const extent = Math.min(this.#extent, this.context.size())
      this.state = { phase: 'idle', extent, restingIndex: this.#indexOf(this.#target) }
      if (force || Math.abs(point.extent - extent) <= AT_PX) return this.#stayAt(index, point.id, force)
    }
    this.#settleAt(point.id, 'content-resize')
  }

  /** Lets a sheet that was caught go on to where it was going. */
  resume(id: string) {
    this.#become({ phase: 'idle', extent: this.#extent, restingIndex: this.#indexOf(id) })
    this.#settleAt(id, 'imperative')
  }

  destroy() {
    this.#stopAnimation()
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
    this.#stops.forEach(stop => stop())
    this.#become({ phase: 'idle', extent: 0, restingIndex: -1 })
    this.context.sheet.style.removeProperty('translate')
  }

  #become(state: SheetGestureState) {
    const wasDragging = this.state.phase === 'dragging'
    const isDragging = state.phase === 'dragging'
    this.state = state
    if (isDragging !== wasDragging) this.context.onDragChange(isDragging)
  }

  #play(effect: SheetEffect, time: number, cause?: Event) {
    const { context, content } = this
    switch (effect.type) {
      case 'move':
        if (this.#animation) {
          this.#stopAnimation()
          this.#apply(effect.extent)
          context.onFrame(effect.extent)
        } else {
          this.#nextExtent = effect.extent
          this.#requestFrame()
        }
        return
      case 'settle':
        return this.#settle(effect, time)
      case 'scroll':
        content.scroll(effect.delta)
        return this.#requestFrame()
      case 'fling-scroll':
        content.fling(effect.velocity)
        return this.#requestFrame()
      case 'snap':
        this.#target = effect.id
        return context.onSnap(effect.id, effect.reason, cause)
      case 'dismiss':
        if (effect.reason !== 'swipe') return
        this.#closing = 'swipe'
        this.#target = null
        return context.onDismiss(cause)
      case 'attempt-dismiss':
        return context.onDismissAttempt(cause)
    }
  }

  #requestFrame() {
    this.#frame ??= requestAnimationFrame(time => {
      this.#frame = undefined
      if (this.content.advance(time)) this.#requestFrame()
      if (this.#nextExtent === undefined) return
      this.#apply(this.#nextExtent)
      this.context.onFrame(this.#extent)
    })
  }

  #apply(extent: number) {
    this.#extent = extent
    this.#nextExtent = undefined
    this.context.sheet.style.translate = this.#translateAt(extent)
  }

  readonly #translateAt = (extent: number) => translateBy(this.context.side(), this.context.size() - extent)

  #settle(effect: SettleEffect, time: number) {
    const { context } = this
    const closed = closedExtent(context.side())
    const from = effect.from > 0 ? effect.from : closed
    const to = effect.to > 0 ? effect.to : closed
    // A sheet that is caught on its way goes on from where the animation shows it.
    if (this.state.phase === 'settling') this.state = { ...this.state, from, to }
    const glide = planGlide({ ...effect, from, to }, closed)
    const { duration, extentAt } = glide
    this.#stopAnimation()
    this.#apply(glide.place)
    if (duration === 0 || (Math.abs(to - from) < AT_PX && effect.velocity === 0)) return this.#complete()

    const animation = playGlide(context.sheet, glide, this.#translateAt, 'backwards')
    this.#animation = animation
    animation.startTime = time
    animation.onfinish = () => {
      if (this.#animation === animation) this.#complete()
    }
    context.onMotion({ type: 'settle', extentAt, startTime: time, duration })
  }

  #complete() {
    this.dispatch({ type: 'settled' })
    const { extent, restingIndex } = this.state
    this.#apply(extent)
    this.#stopAnimation()
    this.#target = this.context.config().snapPoints[restingIndex]?.id ?? null
    if (this.#target === null) this.#closing = undefined
    this.context.onRest(this.#target)
  }

  #stopAnimation() {
    this.#cancelStart?.()
    this.#cancelStart = undefined
    const animation = this.#animation
    this.#animation = undefined
    animation?.cancel()
  }

  #settleAt(id: string, reason: ChangeReason) {
    this.dispatch({ type: 'snap-to', time: performance.now(), id, reason })
    // Going back to where the sheet rested is no new snap point, but it is a new target.
    if (this.state.phase === 'settling') this.#target = id
  }

  #restAt(index: number) {
    const { extent = 0 } = this.context.config().snapPoints[index] ?? {}
    this.#become({ phase: 'idle', extent, restingIndex: index })
    this.#apply(extent)
  }

  /** The snap point moved a little under the resting sheet, or all at once. */
  #stayAt(index: number, id: string, force: boolean) {
    const { context } = this
    const isSame = id === this.#target
    this.#restAt(index)
    if (isSame && !force) return context.onFrame(this.#extent)
    this.#target = id
    if (!isSame) context.onSnap(id, 'content-resize')
    context.onRest(id)
  }

  #indexOf(id: string | null | undefined): number {
    return this.context.config().snapPoints.findIndex(point => point.id === id)
  }
}
