import { HEADED } from '../browser/chromium.ts'
import { screen } from '../system/screen.ts'
import type { Page } from './page.ts'

/** Where a window is. The bounds are those of its normal state. */
export type Placement = {
  readonly bounds: Electron.Rectangle
  readonly hidden: boolean
  readonly minimized: boolean
  readonly maximized: boolean
  readonly fullScreen: boolean
}

/** The bounds that a window has in its present state. */
export function outline({ bounds, fullScreen, maximized }: Placement): Electron.Rectangle {
  const display = screen.getDisplayMatching(bounds)
  if (fullScreen) return display.bounds
  return maximized ? display.workArea : bounds
}

/** Without other bounds a window opens in the middle of the first display. */
export function firstBounds({ x, y, width = 800, height = 600 }: Partial<Electron.Rectangle>): Electron.Rectangle {
  const area = screen.getPrimaryDisplay().workArea
  return {
    x: x ?? area.x + Math.round((area.width - width) / 2),
    y: y ?? area.y + Math.round((area.height - height) / 2),
    width,
    height,
  }
}

/** What a window tells when it goes from one place to another. */
export function placementEvents(before: Placement, after: Placement): string[] {
  const [from, to] = [outline(before), outline(after)]
  const changed = (member: 'fullScreen' | 'hidden' | 'maximized' | 'minimized', on: string, off: string) =>
    before[member] === after[member] ? [] : [after[member] ? on : off]
  return [
    ...changed('hidden', 'hide', 'show'),
    ...changed('minimized', 'minimize', 'restore'),
    ...changed('maximized', 'maximize', 'unmaximize'),
    ...changed('fullScreen', 'enter-full-screen', 'leave-full-screen'),
    ...(from.width === to.width && from.height === to.height ? [] : ['resize']),
    ...(from.x === to.x && from.y === to.y ? [] : ['move']),
  ]
}

/** Brings the browser's window in line. */
export function place({ browser, windowId }: Page, placement: Placement, before?: Placement): void {
  const { bounds, hidden, minimized, maximized, fullScreen } = placement
  const setState = (windowState: 'fullscreen' | 'maximized' | 'minimized' | 'normal') =>
    browser.tell('Browser.setWindowBounds', { windowId, bounds: { windowState } })

  if (hidden || minimized) return setState('minimized')
  setState('normal')
  if (!HEADED) {
    const { width, height } = outline(placement)
    return browser.tell('Browser.setContentsSize', { windowId, width, height }) // without the browser's own bars
  }
  if (bounds !== before?.bounds) {
    // Not each time: the window manager's frame would push the window down a little.
    const { x: left, y: top, width, height } = bounds
    browser.tell('Browser.setWindowBounds', { windowId, bounds: { left, top, width, height } })
  }
  if (fullScreen) setState('fullscreen')
  else if (maximized) setState('maximized')
}

/** Where a person has put the window meanwhile. */
export async function readPlacement({ browser, windowId }: Page, before: Placement): Promise<Placement> {
  const {
    left = 0,
    top = 0,
    width = 0,
    height = 0,
    windowState,
  } = (await browser.send('Browser.getWindowBounds', { windowId })).bounds
  return {
    bounds: windowState === 'normal' ? { x: left, y: top, width, height } : before.bounds,
    hidden: before.hidden,
    minimized: windowState === 'minimized',
    maximized: windowState === 'maximized',
    fullScreen: windowState === 'fullscreen',
  }
}
