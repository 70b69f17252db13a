import { cdp } from 'vitest/browser'

type Point = readonly [x: number, y: number]
type Button = 'left' | 'right'

/** A mouse and a finger whose events are trusted; points are those of the test's page. */
export const mouse = {
  move: (point: Point) => sendMouse('mouseMoved', point),
  /** Moves with the button held. */
  drag: (point: Point) => sendMouse('mouseMoved', point, 'left'),
  down: (point: Point, button: Button = 'left') => sendMouse('mousePressed', point, button),
  up: (point: Point, button: Button = 'left') => sendMouse('mouseReleased', point, button),
  click: async (point: Point, button: Button = 'left') => {
    await mouse.down(point, button)
    await mouse.up(point, button)
  },
}
export const finger = {
  down: (point: Point) => sendTouch('touchStart', [point]),
  move: (point: Point) => sendTouch('touchMove', [point]),
  up: () => sendTouch('touchEnd', []),
  tap: async (point: Point) => {
    await finger.down(point)
    await finger.up()
  },
}

export function centerOf(element: Element): Point {
  const { left, top, width, height } = element.getBoundingClientRect()
  return [left + width / 2, top + height / 2]
}

/** The same once the element has come to rest, so that a press meets it. */
export async function restingCenterOf(element: Element): Promise<Point> {
  let [x, y] = centerOf(element)
  for (let still = 0; still < 3; still++) {
    await new Promise(requestAnimationFrame)
    const next = centerOf(element)
    if (next[0] !== x || next[1] !== y) still = -1
    ;[x, y] = next
  }
  return [x, y]
}

const sendMouse = (type: 'mouseMoved' | 'mousePressed' | 'mouseReleased', point: Point, button?: Button) =>
  cdp().send('Input.dispatchMouseEvent', { type, ...onScreen(point), button, clickCount: button ? 1 : 0 })

const sendTouch = (type: 'touchStart' | 'touchMove' | 'touchEnd', points: readonly Point[]) =>
  cdp().send('Input.dispatchTouchEvent', { type, touchPoints: points.map(onScreen) })

/** The test's page is a frame that may be scaled down. */
function onScreen([x, y]: Point) {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight)
  const scale = frame.width / innerWidth
  return { x: frame.x + x * scale, y: frame.y + y * scale }
}
