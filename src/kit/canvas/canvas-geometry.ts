/** Where the canvas lies on its surface, and how much larger it is shown. */
export type Viewport = { readonly x: number; readonly y: number; readonly zoom: number }
export type Point = { readonly x: number; readonly y: number }
export type Region = { readonly left: number; readonly top: number; readonly right: number; readonly bottom: number }
export type Padding = number | Partial<Region>
type Size = { readonly width: number; readonly height: number }

export const isSameViewport = (a: Viewport, b: Viewport): boolean => a.x === b.x && a.y === b.y && a.zoom === b.zoom

/** Zooms so that what lies under the point of the surface stays there. */
export function zoomAbout({ x, y, zoom }: Viewport, next: number, at: Point): Viewport {
  const ratio = next / zoom
  return { x: at.x - (at.x - x) * ratio, y: at.y - (at.y - y) * ratio, zoom: next }
}

/** Centres the region in the room that the padding leaves, as large as fits; `limit` holds the zoom within its bounds. */
export function fitRegion(region: Region, surface: Size, padding: Padding, limit: (zoom: number) => number): Viewport {
  const { left, top, right, bottom } = sides(padding)
  const room = { width: surface.width - left - right, height: surface.height - top - bottom }
  const width = Math.max(1, region.right - region.left)
  const height = Math.max(1, region.bottom - region.top)
  const zoom = limit(Math.min(room.width / width, room.height / height))
  return {
    x: left + room.width / 2 - ((region.left + region.right) / 2) * zoom,
    y: top + room.height / 2 - ((region.top + region.bottom) / 2) * zoom,
    zoom,
  }
}

/** How far the view must pan, in pixels, to show the region. */
export function panToReveal(region: Region, visible: Region, padding: Padding, zoom: number): Point {
  const { left, top, right, bottom } = sides(padding)
  const x = shiftInto(region.left, region.right, visible.left + left / zoom, visible.right - right / zoom)
  const y = shiftInto(region.top, region.bottom, visible.top + top / zoom, visible.bottom - bottom / zoom)
  return { x: x * zoom, y: y * zoom }
}

/** What is longer than the view is centred; else it moves just as far as needed. */
function shiftInto(start: number, end: number, viewStart: number, viewEnd: number): number {
  if (end - start > viewEnd - viewStart) return (viewStart + viewEnd - start - end) / 2
  if (start < viewStart) return viewStart - start
  return end > viewEnd ? viewEnd - end : 0
}

const sides = (padding: Padding): Region =>
  typeof padding === 'number'
    ? { left: padding, top: padding, right: padding, bottom: padding }
    : { left: 0, top: 0, right: 0, bottom: 0, ...padding }
