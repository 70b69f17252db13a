import { waitForRetry as pause } from '#live/retry.ts'
import { prefersReducedMotion } from '#kit/core/input/page.ts'
import { botCursorFeed } from '#src/places/presence/cursor-feed.ts'
import { currentBot } from './running-call.ts'

const ACTIVE = 'data-agent-active'
const ACTIVE_MS = 900
const GLIDE_FRAMES = 6
const FRAME_MS = 220 / GLIDE_FRAMES
const ARRIVED_MS = 130
const STAYED_MS = 36
const SCROLL_CHECK_MS = 50
const MAX_SCROLL_CHECKS = 20
/** Narrower controls are pointed at in their middle. */
const NARROW = 40

type Point = { readonly x: number; readonly y: number }

let position: Point | undefined
let reached: Element | undefined
let active: { readonly element: Element; readonly timer: ReturnType<typeof setTimeout> } | undefined

/** The application's own setting counts as much as the system's. */
export const isCalm = () => prefersReducedMotion() || document.documentElement.classList.contains('reduce-motion')

export const easeOut = (share: number) => 1 - (1 - share) ** 3

/** Moves the bot's cursor to the element, so that the person sees what is about to happen. */
export async function moveBotCursor(target: Element, signal: AbortSignal): Promise<void> {
  if (!botCursorFeed.isHeard()) return
  const element = withSize(target)
  markActive(element)
  if (element === reached) return pauseUnlessCalm(STAYED_MS, signal)
  await scrollIntoView(element, signal)
  const goal = pointIn(element.getBoundingClientRect())
  if (!goal || signal.aborted) return
  if (!isCalm()) {
    const from = position ?? { x: Math.min(1, goal.x + 0.06), y: Math.min(1, goal.y + 0.1) }
    for (let frame = 0; frame < GLIDE_FRAMES && !signal.aborted; frame++) {
      const share = easeOut(frame / GLIDE_FRAMES)
      tell({ x: from.x + (goal.x - from.x) * share, y: from.y + (goal.y - from.y) * share })
      await pause(FRAME_MS, signal)
    }
  }
  tell(goal)
  position = goal
  reached = element
  await pauseUnlessCalm(ARRIVED_MS, signal)
}

const tell = ({ x, y }: Point) =>
  botCursorFeed.tell({ id: 'bot', name: currentBot(), bot: true, x, y, at: performance.now() })

function withSize(element: Element): Element {
  const { width, height } = element.getBoundingClientRect()
  return width && height ? element : element.parentElement ? withSize(element.parentElement) : element
}

function markActive(element: Element) {
  if (active) {
    clearTimeout(active.timer)
    active.element.removeAttribute(ACTIVE)
  }
  element.setAttribute(ACTIVE, '')
  active = { element, timer: setTimeout(() => element.removeAttribute(ACTIVE), ACTIVE_MS) }
}

async function scrollIntoView(element: Element, signal: AbortSignal) {
  if (isInWindow(element.getBoundingClientRect())) return
  const isInstant = isCalm()
  element.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: isInstant ? 'instant' : 'smooth' })
  if (isInstant) return
  let last = element.getBoundingClientRect()
  for (let check = 0; check < MAX_SCROLL_CHECKS && !signal.aborted; check++) {
    await pause(SCROLL_CHECK_MS, signal)
    const box = element.getBoundingClientRect()
    if (box.top === last.top && box.left === last.left && isInWindow(box)) return
    last = box
  }
}

const isInWindow = ({ top, left, bottom, right }: DOMRect) =>
  top >= 0 && left >= 0 && bottom <= innerHeight && right <= innerWidth

/** Where on the control the cursor points, as shares of the window. */
function pointIn(box: DOMRect): Point | undefined {
  if (!box.width || !box.height || !isInWindow(box)) return undefined
  const across = box.width < NARROW ? box.width / 2 : Math.min(28, box.width * 0.3)
  return { x: (box.left + across) / innerWidth, y: (box.top + box.height * 0.55) / innerHeight }
}

const pauseUnlessCalm = (ms: number, signal: AbortSignal) => (isCalm() ? Promise.resolve() : pause(ms, signal))
