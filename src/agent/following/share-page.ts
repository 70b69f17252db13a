import { botCursorFeed } from '#src/places/presence/cursor-feed.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { isApplyingFollow } from './applying.ts'
import { isSharing } from './follow-host.ts'
import type { FollowScroll, FollowUiEntry } from './follow-messages.ts'
import type * as PageView from './page-view.ts'
import { followScrollState } from './scroll-areas.ts'

const CURSOR_MS = 40
const SCROLL_MS = 80

type Point = { readonly x: number; readonly y: number }
type SharedPage = {
  readonly view: Pick<typeof PageView, 'watchUi'>
  /** A bot leads, whose pointer counts instead of the person's. */
  readonly isBot: boolean
  readonly onPoint: (point: Point, isClick: boolean) => void
  readonly onScroll: (scroll: FollowScroll) => void
  readonly onUi: (change: FollowUiEntry) => void
  /** The person looks at this window, not at another one of theirs. */
  readonly onFocus: () => void
}

/** Tells what happens on this page, but for what is private and what a leader of its own does here. */
export function sharePage({ view, isBot, onPoint, onScroll, onUi, onFocus }: SharedPage): Stop {
  const end = new AbortController()
  const { signal } = end
  const move = throttled(CURSOR_MS, (point: Point) => isSharing() && onPoint(point, false))
  const scroll = throttled(SCROLL_MS, (state: FollowScroll) => isSharing() && onScroll(state))

  if (!isBot) {
    window.addEventListener('pointermove', event => inWindow(event, point => move.tell(point)), {
      passive: true,
      signal,
    })
    const press = (event: PointerEvent) => {
      if (event.isTrusted && isSharing()) inWindow(event, point => onPoint(point, true))
    }
    window.addEventListener('pointerdown', press, { capture: true, passive: true, signal })
  }
  const onScrolled = ({ target }: Event) => {
    const state = isApplyingFollow() ? undefined : followScrollState(target)
    if (state) scroll.tell(state)
  }
  document.addEventListener('scroll', onScrolled, { capture: true, passive: true, signal })
  window.addEventListener('focus', onFocus, { signal })
  document.addEventListener('visibilitychange', () => document.hidden || onFocus(), { signal })

  const stops = [
    view.watchUi(onUi, () => !isApplyingFollow() && isSharing()),
    ...(isBot ? [botCursorFeed.subscribe(({ x, y }) => isSharing() && onPoint(clamped({ x, y }), false))] : []),
    move.stop,
    scroll.stop,
    () => end.abort(),
  ]
  return () => stops.forEach(stop => stop())
}

const clamp = (share: number) => Math.min(1, Math.max(0, share))
const clamped = ({ x, y }: Point): Point => ({ x: clamp(x), y: clamp(y) })

function inWindow({ clientX, clientY }: PointerEvent, tell: (point: Point) => void) {
  const { innerWidth, innerHeight } = window
  if (innerWidth > 0 && innerHeight > 0) tell(clamped({ x: clientX / innerWidth, y: clientY / innerHeight }))
}

/** Sends the newest of what it is told, at most once in a while. */
function throttled<Value>(pause: number, send: (latest: Value) => unknown) {
  let latest: Value
  let sentAt = -Infinity
  let timer: ReturnType<typeof setTimeout> | undefined
  const flush = () => {
    timer = undefined
    sentAt = performance.now()
    send(latest)
  }
  return {
    tell(value: Value) {
      latest = value
      const wait = sentAt + pause - performance.now()
      if (wait <= 0 && timer === undefined) flush()
      else timer ??= setTimeout(flush, wait)
    },
    stop: () => clearTimeout(timer),
  }
}
