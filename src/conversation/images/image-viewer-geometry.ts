import type { Viewport } from '#kit/canvas/canvas-geometry.ts'

export type Size = { readonly width: number; readonly height: number }

/** Shows the whole picture, but never larger than it is. */
export const fitZoom = (frame: Size, picture: Size): number =>
  Math.min(1, frame.width / picture.width, frame.height / picture.height)

/** Keeps the picture in the middle where it is smaller than the frame, and without a gap at an edge where it isn't. */
export const clampViewport = ({ x, y, zoom }: Viewport, frame: Size, picture: Size): Viewport => ({
  x: clampOffset(x, frame.width, picture.width * zoom),
  y: clampOffset(y, frame.height, picture.height * zoom),
  zoom,
})

const clampOffset = (offset: number, frame: number, picture: number) =>
  picture <= frame ? (frame - picture) / 2 : Math.min(0, Math.max(offset, frame - picture))
