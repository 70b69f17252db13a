import { type TabStopWatch, watchTabStop } from '#kit/behaviours/container-tab-stop.ts'
import { prefersReducedMotion } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'
import { type Axis, edgesOf, overflowOf } from './axis-geometry.ts'
import { createEndSticking } from './end-sticking.ts'
import { registerRootProperties } from './root-properties.ts'
import { AXES, KEYS_OF, mainAxis, type ScrollAreaState } from './scroll-area-state.ts'
import { createScrollEnd } from './scroll-end.ts'
import { createScrollViewport } from './scroll-viewport.ts'
import { createScrollbarControls } from './scrollbar-controls.ts'
import { createScrollbarElements } from './scrollbar-elements.ts'
import { createScrollbarVisibility } from './scrollbar-visibility.ts'
import { writeProperty } from './write-property.ts'

type Edge = 'start' | 'end'

/** Measures a scrolling element, and keeps its scrollbars and the state in step with it. */
export function createScrollArea(store: Store<ScrollAreaState>) {
  const viewport = createScrollViewport()
  const visibility = createScrollbarVisibility(store)
  const thumbs: { [axis in Axis]?: HTMLElement } = {}
  const previous: { [axis in Axis]?: number } = {}
  let root: HTMLElement | undefined
  let frame: number | undefined
  let tabStop: TabStopWatch | undefined

  const scrollEndOf = (axis: Axis) =>
    createScrollEnd(() => {
      store.set({ [KEYS_OF[axis].scrolling]: false })
      visibility.decide()
    })
  const scrollEnds = { x: scrollEndOf('x'), y: scrollEndOf('y') }

  /** What the state of an axis is now. */
  const readAxis = (axis: Axis): Partial<ScrollAreaState> => {
    const { position } = viewport.metrics(axis)
    const { overflows, before, after, atStart, atEnd, progress } = edgesOf(viewport.metrics(axis))
    const moved = position - (previous[axis] ?? position)
    const isScrolling = moved !== 0 && (axis === 'x' || !sticking.isOwn(position))
    const keys = KEYS_OF[axis]
    previous[axis] = position
    if (isScrolling) scrollEnds[axis].note()
    if (root) {
      writeProperty(root, `--scroll-area-overflow-${axis}-start`, before)
      writeProperty(root, `--scroll-area-overflow-${axis}-end`, after)
      writeProperty(root, `--scroll-area-progress-${axis}`, progress, '')
    }
    bars.placeThumbs(axis)
    return {
      [keys.overflow]: overflows,
      [keys.atStart]: atStart,
      [keys.atEnd]: atEnd,
      ...(isScrolling && { [keys.scrolling]: true }),
      ...(moved !== 0 && axis === 'y' && { sticking: sticking.after(moved, atEnd) }),
    }
  }
  const placeCorner = ({ overflowX, overflowY }: ScrollAreaState) => {
    const isShown = overflowX && overflowY && bars.count('x') > 0 && bars.count('y') > 0
    if (!root) return
    writeProperty(root, '--scroll-area-corner-width', isShown ? bars.thickness('y') : 0)
    writeProperty(root, '--scroll-area-corner-height', isShown ? bars.thickness('x') : 0)
  }
  const update = () => {
    if (!viewport.element()) return
    viewport.measure()
    store.set({ ...readAxis('x'), ...readAxis('y') })
    placeCorner(store.get())
    tabStop?.check()
    visibility.decide()
  }
  /** After something has changed its size. */
  const refresh = () => {
    sticking.apply()
    update()
  }
  const schedule = () => {
    frame ??= requestAnimationFrame(() => {
      frame = undefined
      update()
    })
  }

  const sticking = createEndSticking(store, viewport, refresh)
  const bars = createScrollbarElements(viewport, schedule)
  const controls = createScrollbarControls({
    viewport,
    sticking,
    trackLength: bars.length,
    thumb: axis => thumbs[axis],
    setDragging: dragging => {
      store.set({ dragging })
      visibility.decide()
    },
  })

  const bindRoot = (element: HTMLElement): (() => void) => {
    const listening = new AbortController()
    const { signal } = listening
    const setHovering = (hovering: boolean) => {
      store.set({ hovering })
      visibility.decide()
    }
    const onPointer = ({ type, pointerType }: PointerEvent) => {
      if (pointerType !== 'touch') setHovering(type === 'pointerenter')
    }
    root = element
    element.addEventListener('pointerenter', onPointer, { signal })
    element.addEventListener('pointerleave', onPointer, { signal })
    queueMicrotask(() => {
      if (!signal.aborted && element.matches(':hover')) setHovering(true)
    })
    return () => {
      listening.abort()
      if (root === element) root = undefined
    }
  }

  const bindViewport = (element: HTMLElement): (() => void) => {
    const listening = new AbortController()
    viewport.set(element)
    registerRootProperties()
    const sizes = new ResizeObserver(() => {
      viewport.readDirection()
      sticking.apply()
      if (store.get().counted) return schedule()
      update()
      store.set({ counted: true })
    })
    const observeContent = () => {
      sizes.disconnect()
      sizes.observe(element)
      for (const child of element.children) sizes.observe(child)
    }
    const children = new MutationObserver(() => {
      observeContent()
      refresh()
    })
    observeContent()
    children.observe(element, { childList: true })
    element.addEventListener('scroll', schedule, { passive: true, signal: listening.signal })
    sticking.watch(element, listening.signal)
    const isWanted = () => store.get().overflowX || store.get().overflowY
    const watch = watchTabStop(element, isWanted, { skipWhenUnwanted: true })
    tabStop = watch
    return () => {
      listening.abort()
      sizes.disconnect()
      children.disconnect()
      watch.stop()
      sticking.stopEasing()
      visibility.stop()
      if (frame !== undefined) cancelAnimationFrame(frame)
      frame = undefined
      for (const axis of AXES) {
        scrollEnds[axis].stop()
        previous[axis] = undefined
      }
      viewport.set(undefined)
    }
  }

  const countBars = () =>
    queueMicrotask(() => store.set({ scrollbarsX: bars.count('x'), scrollbarsY: bars.count('y') }))
  const bindScrollbar = (element: HTMLElement, axis: Axis): (() => void) => {
    const listening = new AbortController()
    const { signal } = listening
    const remove = bars.add(element, axis)
    countBars()
    element.addEventListener('wheel', controls.forwardWheel, { passive: false, signal })
    // Neither the focus nor a selection goes to a scrollbar.
    element.addEventListener('mousedown', event => event.preventDefault(), { signal })
    element.addEventListener('pointerdown', down => controls.pressTrack(down, axis, element), { signal })
    return () => {
      listening.abort()
      controls.endPress(element)
      remove()
      countBars()
    }
  }
  const bindThumb = (element: HTMLElement, axis: Axis): (() => void) => {
    const press = (down: PointerEvent) => controls.pressThumb(down, axis, element)
    thumbs[axis] = element
    element.addEventListener('pointerdown', press)
    return () => {
      element.removeEventListener('pointerdown', press)
      controls.endPress(element)
      if (thumbs[axis] === element) thumbs[axis] = undefined
    }
  }

  /** The axis that "start" and "end" mean, measured anew. */
  const measureMain = () => {
    viewport.measure()
    const overflows = (axis: Axis) => edgesOf(viewport.metrics(axis)).overflows
    return mainAxis({ overflowX: overflows('x'), overflowY: overflows('y') })
  }
  const scrollToEdge = (edge: Edge, behavior?: ScrollBehavior) => {
    if (!viewport.element()) return
    const axis = measureMain()
    const isSmooth = behavior === 'smooth' && !prefersReducedMotion()
    const isVerticalEnd = edge === 'end' && axis === 'y'
    sticking.stopEasing()
    if (isVerticalEnd && store.get().stickToEnd) store.set({ sticking: true })
    if (isVerticalEnd && isSmooth) return sticking.ease()
    const position = edge === 'start' ? 0 : overflowOf(viewport.metrics(axis))
    viewport.scroll(axis, position, isSmooth ? 'smooth' : 'instant')
  }
  const isAt = (edge: Edge): boolean => {
    const key = edge === 'start' ? 'atStart' : 'atEnd'
    if (viewport.element()?.isConnected) return edgesOf(viewport.metrics(measureMain()))[key]
    return store.get()[KEYS_OF[mainAxis(store.get())][key]]
  }
  return {
    bindRoot,
    bindViewport,
    bindScrollbar,
    bindThumb,
    scrollToEdge,
    isAt,
    focusViewport: () => focusAnyway(viewport.element()),
    refresh,
  }
}

/** Focuses an element that needn't be a tab stop. */
function focusAnyway(element: HTMLElement | undefined) {
  if (element && !element.hasAttribute('tabindex')) {
    element.setAttribute('tabindex', '-1')
    const restore = () => element.getAttribute('tabindex') === '-1' && element.removeAttribute('tabindex')
    element.addEventListener('blur', restore, { once: true })
  }
  element?.focus({ preventScroll: true })
}
