/** A part of the window, in pixels. */
export type Area = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>
export type Point = { readonly x: number; readonly y: number }

export const windowArea = (): Area => ({ left: 0, top: 0, width: window.innerWidth, height: window.innerHeight })

export const isInside = ({ left, top, width, height }: Area, { x, y }: Point): boolean =>
  x >= left && y >= top && x <= left + width && y <= top + height

/** A point of the window as fractions of an area; nothing outside of it. */
export function fractionsOf(area: Area, point: Point): Point | undefined {
  const { left, top, width, height } = area
  if (width === 0 || height === 0 || !isInside(area, point)) return undefined
  return { x: (point.x - left) / width, y: (point.y - top) / height }
}
