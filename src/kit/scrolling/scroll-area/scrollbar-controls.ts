import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { repeatWhileHeld } from '#kit/behaviours/repeat-while-held.ts'
import { wheelUnit } from '#kit/behaviours/wheel.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import {
  type Axis,
  clamp,
  edgesOf,
  overflowOf,
  pageOf,
  positionAfterDrag,
  positionAtPoint,
  sideOfThumb,
  thumbOf,
} from './axis-geometry.ts'
import type { EndSticking } from './end-sticking.ts'
import type { ScrollViewport } from './scroll-viewport.ts'

export type ScrollbarView = {
  readonly viewport: ScrollViewport
  readonly sticking: Pick<EndSticking, 'release' | 'stopEasing'>
  readonly trackLength: (axis: Axis) => number
  readonly thumb: (axis: Axis) => HTMLElement | undefined
  readonly setDragging: (axis: Axis | null) => void
}

/** What the pointer and the wheel do on scrollbars. */
export function createScrollbarControls({ viewport, sticking, trackLength, thumb, setDragging }: ScrollbarView) {
  const tracker = createDragTracker()
  let owner: HTMLElement | undefined

  const prepare = (axis: Axis) => {
    if (axis === 'x') viewport.readDirection()
    viewport.measure()
  }
  /** Follows the pointer's way along the axis, in reading direction and in pixels of the layout. */
  const dragThumb = (down: PointerEvent, axis: Axis, element: HTMLElement) => {
    const scroller = viewport.element()
    if (!scroller) return
    const start = viewport.metrics(axis)
    const scale = scaleOf(element, axis) * (axis === 'x' && viewport.isRtl() ? -1 : 1)
    const from = axis === 'x' ? down.clientX : down.clientY
    const restoreSnapping = setStyleProperty(scroller, 'scroll-snap-type', 'none')
    sticking.stopEasing()
    setDragging(axis)
    owner = element
    tracker.start(element, down, {
      cancelOnEscape: true,
      onMove: ({ x, y }) => {
        const distance = ((axis === 'x' ? x : y) - from) / scale
        // The content may have grown since the press.
        const current = { ...viewport.metrics(axis), position: start.position }
        viewport.scroll(axis, positionAfterDrag(current, trackLength(axis), distance))
      },
      onEnd: ({ type }, cancelled) => {
        if (cancelled && type === 'pointermove') viewport.scroll(axis, start.position)
        restoreSnapping()
        setDragging(null)
      },
    })
  }
  const page = (down: PointerEvent, axis: Axis, track: HTMLElement) => {
    let point = pointOnTrack(down, track, axis, viewport.isRtl())
    let { before: position } = edgesOf(viewport.metrics(axis))
    const sideOfPoint = () => {
      const metrics = { ...viewport.metrics(axis), position }
      return sideOfThumb(thumbOf(metrics, trackLength(axis)), point)
    }
    const way = sideOfPoint()
    if (way === 0) return
    if (way < 0 && axis === 'y') sticking.release()
    const stop = repeatWhileHeld(() => {
      if (sideOfPoint() !== way) return false
      const metrics = viewport.metrics(axis)
      position = clamp(position + way * pageOf(metrics), overflowOf(metrics))
      viewport.scroll(axis, position, 'auto')
      return position > 0 && position < overflowOf(metrics)
    })
    owner = track
    tracker.start(track, down, {
      onMove: ({ event }) => {
        point = pointOnTrack(event, track, axis, viewport.isRtl())
      },
      onEnd: stop,
    })
  }

  return {
    /** The wheel over a scrollbar scrolls what it belongs to. */
    forwardWheel: (event: WheelEvent) => {
      if (!viewport.element() || event.ctrlKey) return
      if (event.deltaX !== 0) viewport.readDirection()
      viewport.measure()
      const by = (axis: Axis) => {
        const delta = axis === 'y' ? event.deltaY : viewport.isRtl() ? -event.deltaX : event.deltaX
        const unit = wheelUnit(event, viewport.metrics(axis).client)
        const { before, after } = edgesOf(viewport.metrics(axis))
        return { delta: delta * unit, moves: delta < 0 ? before > 0 : delta > 0 && after >= 1 }
      }
      const x = by('x')
      const y = by('y')
      if (!x.moves && !y.moves) return
      event.preventDefault()
      if (y.delta < 0) sticking.release()
      else sticking.stopEasing()
      if (x.delta !== 0) viewport.scroll('x', viewport.metrics('x').position + x.delta)
      if (y.delta !== 0) viewport.scroll('y', viewport.metrics('y').position + y.delta)
    },
    pressThumb: (down: PointerEvent, axis: Axis, element: HTMLElement) => {
      if (!viewport.element() || !tracker.accepts(down)) return
      down.stopPropagation()
      down.preventDefault()
      prepare(axis)
      dragThumb(down, axis, element)
    },
    /** Pages towards the pointer while it is held; with Alt, the thumb jumps to the pointer and follows it. */
    pressTrack: (down: PointerEvent, axis: Axis, track: HTMLElement) => {
      if (!viewport.element() || !tracker.accepts(down)) return
      down.preventDefault()
      prepare(axis)
      if (!down.altKey) return page(down, axis, track)
      const point = pointOnTrack(down, track, axis, viewport.isRtl())
      viewport.scroll(axis, positionAtPoint(viewport.metrics(axis), trackLength(axis), point))
      viewport.measure()
      const element = thumb(axis)
      if (element) dragThumb(down, axis, element)
    },
    /** Ends a press or a drag that the element owns. */
    endPress: (element: HTMLElement) => {
      if (element === owner) tracker.cancel()
    },
  }
}

/** How much larger the element is shown than it is laid out. */
function scaleOf(element: HTMLElement, axis: Axis): number {
  const { width, height } = element.getBoundingClientRect()
  const [shown, laidOut] = axis === 'x' ? [width, element.offsetWidth] : [height, element.offsetHeight]
  return shown === 0 || laidOut === 0 ? 1 : shown / laidOut
}

/** How far along its content box a track was pressed, from where the thumb starts. */
function pointOnTrack({ clientX, clientY }: PointerEvent, track: HTMLElement, axis: Axis, rtl: boolean): number {
  const { top, left, right } = track.getBoundingClientRect()
  const style = getComputedStyle(track)
  const scale = scaleOf(track, axis)
  const inset = (border: string, padding: string) => (parseFloat(border) || 0) + (parseFloat(padding) || 0)
  if (axis === 'y') return (clientY - top) / scale - inset(style.borderTopWidth, style.paddingTop)
  if (rtl) return (right - clientX) / scale - inset(style.borderRightWidth, style.paddingRight)
  return (clientX - left) / scale - inset(style.borderLeftWidth, style.paddingLeft)
}
