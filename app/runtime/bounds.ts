import { screen, type BrowserWindow, type BrowserWindowConstructorOptions, type Rectangle } from 'electron'
import { z } from '#core/zod.ts'

const boundsSchema = z.object({
  x: z.number(),
  y: z.number(),
  width: z.number(),
  height: z.number(),
  maximized: z.boolean(),
  fullScreen: z.boolean(),
})

/** Where a window stood: its rectangle when neither maximized nor full-screen, and which of these it was. */
export type WindowBounds = z.output<typeof boundsSchema>

/** An entry that was spoilt must not keep the window from opening. */
export const readWindowBounds = (saved: unknown): WindowBounds | undefined => boundsSchema.safeParse(saved).data

export function captureWindowBounds(window: BrowserWindow, previous: WindowBounds | undefined): WindowBounds {
  const fullScreen = window.isFullScreen()
  // Some systems report the whole screen as the normal bounds of a full-screen window.
  const { x, y, width, height } = (fullScreen && previous) || window.getNormalBounds()
  return { x, y, width, height, maximized: !fullScreen && window.isMaximized(), fullScreen }
}

export function windowOptionsFromBounds(
  bounds: WindowBounds | undefined,
  isReachable = reachable,
): BrowserWindowConstructorOptions {
  if (!bounds) return {}
  const { x, y, width, height, fullScreen } = bounds
  return { width, height, ...(isReachable(bounds) && { x, y }), ...(fullScreen && { fullscreen: true }) }
}

/** Enough of the window lies on a display that it can be seen and dragged. */
export function reachable(window: Rectangle): boolean {
  return screen.getAllDisplays().some(({ workArea }) => {
    const across = overlap(window.x, window.width, workArea.x, workArea.width)
    const down = overlap(window.y, window.height, workArea.y, workArea.height)
    return across >= Math.min(100, window.width) && down >= Math.min(50, window.height)
  })
}

const overlap = (start: number, length: number, otherStart: number, otherLength: number) =>
  Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart)
