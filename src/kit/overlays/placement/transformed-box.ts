import type { Box, Size } from './compute-placement.ts'

type Point = { readonly x: number; readonly y: number }

/** Where an element would be without its own transforms, and by how much its containers scale it. */
export type TransformedBox = Point & { readonly scale: Point }

/** An element's size before any transform; an exact one isn't rounded to whole pixels. */
export type LayoutSize = Size & { readonly isExact: boolean }

/** Takes the element's own transforms, such as those of an enter transition, out of its rendered box. */
export function transformedBox(rendered: Box, layout: LayoutSize, style: CSSStyleDeclaration): TransformedBox {
  const { width, height, isExact } = layout
  const steps = transformsOf(style, layout)
  const [originX = 0, originY = 0] = style.transformOrigin.split(' ').map(parseFloat)
  const corners = [0, width].flatMap(x =>
    [0, height].map(y => steps.reduce(mapPoint, { x: x - originX, y: y - originY })),
  )
  const xs = corners.map(({ x }) => x + originX)
  const ys = corners.map(({ y }) => y + originY)
  const left = Math.min(...xs)
  const top = Math.min(...ys)
  const scale = {
    x: scaleRatio(rendered.width, Math.max(...xs) - left, isExact),
    y: scaleRatio(rendered.height, Math.max(...ys) - top, isExact),
  }
  return { x: rendered.x - scale.x * left, y: rendered.y - scale.y * top, scale }
}

export function layoutSize(element: HTMLElement, style: CSSStyleDeclaration): LayoutSize {
  const exact = { width: parseFloat(style.width), height: parseFloat(style.height) }
  if (style.boxSizing === 'border-box' && exact.width >= 0 && exact.height >= 0) return { ...exact, isExact: true }
  return { width: element.offsetWidth, height: element.offsetHeight, isExact: false }
}

/** Small differences come from rounding, not from a scale. */
function scaleRatio(rendered: number, layout: number, isExact: boolean): number {
  const isScaled = layout > 0.01 && Math.abs(rendered - layout) >= (isExact ? 0.05 : 1)
  return isScaled ? rendered / layout : 1
}

/** The element's transforms in the order in which they act on a point. */
function transformsOf({ transform, scale, rotate, translate }: CSSStyleDeclaration, size: Size): readonly DOMMatrix[] {
  const steps: DOMMatrix[] = []
  if (isSet(transform)) steps.push(new DOMMatrix(transform))
  if (isSet(scale)) {
    const [x = 1, y = x] = scale.split(' ').map(Number)
    steps.push(new DOMMatrix().scale(x, y))
  }
  if (isSet(rotate)) steps.push(new DOMMatrix(rotateFunction(rotate)))
  if (isSet(translate)) {
    const [x = '0', y = '0'] = translate.split(' ')
    steps.push(new DOMMatrix().translate(lengthOf(x, size.width), lengthOf(y, size.height)))
  }
  return steps
}

const isSet = (value: string) => value !== 'none' && value !== ''

const lengthOf = (text: string, whole: number) =>
  text.endsWith('%') ? (parseFloat(text) / 100) * whole : parseFloat(text)

/** The property is written as "45deg", "x 45deg" or "1 0 1 45deg". */
function rotateFunction(rotate: string): string {
  const parts = rotate.split(' ')
  const angle = parts.pop() ?? '0deg'
  const [axis] = parts
  if (!axis) return `rotate(${angle})`
  return parts.length === 1 ? `rotate${axis.toUpperCase()}(${angle})` : `rotate3d(${parts.join()},${angle})`
}

/** Each step ends on the plane of the page. */
function mapPoint({ x, y }: Point, matrix: DOMMatrix): Point {
  const mapped = matrix.transformPoint({ x, y })
  const depth = mapped.w || 1
  return { x: mapped.x / depth, y: mapped.y / depth }
}
