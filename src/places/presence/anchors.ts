import type { Stop } from '#src/lib/listeners.ts'
import { type Area, fractionsOf, isInside, type Point } from './area.ts'
import type { CursorEvent } from './cursor-feed.ts'

/** What a bot points at: `message:<id>` or `card:<id>`. */
export type Anchor = { readonly id: string; readonly name: string; readonly target: string; readonly ttl: number }
type Held = Anchor & { readonly until: number; isShown: boolean }

const CHECK_MS = 250

/** Shows bots where they point, for as long as that holds and is on the screen. */
export function followAnchors(pointOf: (target: string) => Point | undefined, hear: (event: CursorEvent) => void) {
  const anchors = new Map<string, Held>()
  let timer: ReturnType<typeof setInterval> | undefined

  const check = () => {
    const now = performance.now()
    for (const anchor of anchors.values()) {
      const { id, name, target, until } = anchor
      const point = now < until ? pointOf(target) : undefined
      if (now >= until) anchors.delete(id)
      if (point) hear({ id, name, ...point, at: now, bot: true })
      else if (anchor.isShown) hear({ id, away: true })
      anchor.isShown = point !== undefined
    }
    if (anchors.size === 0) stop()
  }
  const stop: Stop = () => {
    clearInterval(timer)
    timer = undefined
  }

  return {
    hold(anchor: Anchor) {
      const isShown = anchors.get(anchor.id)?.isShown ?? false
      anchors.set(anchor.id, { ...anchor, until: performance.now() + anchor.ttl, isShown })
      timer ??= setInterval(check, CHECK_MS)
      check()
    },
    drop: (id: string) => void anchors.delete(id),
    stop,
  }
}

/** Where a bot's arrow stands at a message or a card, as fractions of an area; nothing where that isn't to be seen. */
export function anchorPoint(target: string, covered: Area, area: Area): Point | undefined {
  const box = targetElement(target)?.getBoundingClientRect()
  if (!box || box.width === 0 || box.height === 0 || covered.width === 0 || covered.height === 0) return undefined
  const point = target.startsWith('message:')
    ? { x: box.left + Math.min(box.width * 0.6, 360), y: box.bottom - Math.min(box.height / 2, 12) }
    : { x: box.left + box.width * 0.7, y: box.top + box.height * 0.6 }
  return isInside(covered, point) ? fractionsOf(area, point) : undefined
}

function targetElement(target: string): Element | null {
  const colon = target.indexOf(':')
  const id = target.slice(colon + 1)
  if (colon < 1 || !id) return null
  const kind = target.slice(0, colon)
  if (kind === 'message') return document.getElementById(`message-${id}`)
  return kind === 'card' ? document.querySelector(`[data-card="${CSS.escape(id)}"]`) : null
}
