import { type Axis, thumbOf } from './axis-geometry.ts'
import type { ScrollViewport } from './scroll-viewport.ts'
import { writeProperty } from './write-property.ts'

/** The length of a scrollbar's content along its axis, and how thick it is with its borders. */
type Bar = { readonly axis: Axis; length: number; thickness: number }

const THUMB_OFFSET = '--scroll-area-thumb-offset'
const THUMB_SIZE = { x: '--scroll-area-thumb-width', y: '--scroll-area-thumb-height' } as const

/** The scrollbar parts: their sizes, and where their thumbs lie. */
export function createScrollbarElements(viewport: ScrollViewport, onSize: () => void) {
  const bars = new Map<HTMLElement, Bar>()
  const ofAxis = (axis: Axis) => [...bars].filter(([, bar]) => bar.axis === axis)
  const length = (axis: Axis) => ofAxis(axis)[0]?.[1].length ?? 0

  const placeThumbs = (axis: Axis) => {
    for (const [element, bar] of ofAxis(axis)) {
      const { size, offset } = thumbOf(viewport.metrics(axis), bar.length)
      writeProperty(element, THUMB_SIZE[axis], size)
      writeProperty(element, THUMB_OFFSET, axis === 'x' && viewport.isRtl() ? -offset : offset)
    }
  }
  const measure = (bar: Bar, { contentRect, borderBoxSize: [border] }: ResizeObserverEntry) => {
    const wasEmpty = bar.length === 0
    bar.length = bar.axis === 'y' ? contentRect.height : contentRect.width
    bar.thickness = (bar.axis === 'y' ? border?.inlineSize : border?.blockSize) ?? 0
    if (wasEmpty && bar.length > 0 && viewport.element()) {
      viewport.measure()
      placeThumbs(bar.axis)
    }
    onSize()
  }
  return {
    count: (axis: Axis) => ofAxis(axis).length,
    length,
    thickness: (axis: Axis) => ofAxis(axis)[0]?.[1].thickness ?? 0,
    placeThumbs,
    add: (element: HTMLElement, axis: Axis): (() => void) => {
      const bar = { axis, length: 0, thickness: 0 }
      const sizes = new ResizeObserver(([entry]) => entry && measure(bar, entry))
      bars.set(element, bar)
      sizes.observe(element)
      return () => {
        sizes.disconnect()
        bars.delete(element)
        for (const name of [THUMB_SIZE[axis], THUMB_OFFSET]) element.style.removeProperty(name)
      }
    },
  }
}
