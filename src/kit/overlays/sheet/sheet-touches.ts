import { createVelocityTracker } from '#kit/behaviours/velocity.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import { whoScrolls } from './content-scroll.ts'
import type { PointerSheetDriver } from './pointer-sheet-driver.ts'
import { contentScrollOf, findScrollArea } from './scroll-area.ts'
import type { ContentScroll, SheetConfig, SheetGestureState } from './sheet-gesture-state.ts'
import { largestExtent } from './sheet-resistance.ts'
import { pointAlong } from './sheet-side.ts'

type Pending = Extract<SheetGestureState, { readonly phase: 'pending' }>
type Following = {
  readonly id: number
  readonly speed: ReturnType<typeof createVelocityTracker>
  readonly area: HTMLElement | undefined
  restoreArea?: () => void
}

/** Lets one finger at a time move the sheet. */
export function followTouches(driver: PointerSheetDriver): () => void {
  const { context, content } = driver
  const document = context.sheet.ownerDocument
  const listening = new AbortController()
  const passive = { capture: true, passive: true, signal: listening.signal }
  let following: Following | undefined

  const onStart = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (following || !touch || event.touches.length > 1 || !driver.accepts(event.target)) return
    const side = context.side()
    const speed = createVelocityTracker({ horizon: context.config().physics.velocityHorizon })
    const area = findScrollArea(event.target, context.sheet, side)
    following = { id: touch.identifier, speed, area }
    content.stop()
    content.area = area
    const point = pointAlong(side, touch)
    speed.add(event.timeStamp, point.y)
    driver.dispatch({ type: 'down', time: event.timeStamp, ...point, pointer: 'touch' }, event)
  }

  const onMove = (event: TouchEvent) => {
    const touch = following && touchOf(event, following.id)
    if (!following || !touch) return
    const { speed, area } = following
    const point = pointAlong(context.side(), touch)
    const scroll = area && contentScrollOf(area, context.side())
    const { phase } = driver.state
    speed.add(event.timeStamp, point.y)
    driver.dispatch({ type: 'move', time: event.timeStamp, ...point, scroll }, event)
    const { state } = driver
    if (state.phase === 'pending') {
      // Once the browser has begun to scroll, nobody can stop it.
      if (event.cancelable && willDrag(state, point, scroll, context.config())) event.preventDefault()
    } else if (state.phase === 'dragging') {
      if (event.cancelable) event.preventDefault()
      else if (phase !== 'dragging' && area)
        following.restoreArea = setStyleProperty(area, 'overscroll-behavior', 'none')
    }
  }

  const end = (event: TouchEvent, isCancelled: boolean) => {
    if (!following || !touchOf(event, following.id)) return
    const { speed, restoreArea } = following
    following = undefined
    restoreArea?.()
    const velocity = isCancelled ? 0 : speed.velocity(event.timeStamp)
    driver.dispatch({ type: 'up', time: event.timeStamp, velocity }, event)
  }

  document.addEventListener('touchstart', onStart, passive)
  document.addEventListener('touchmove', onMove, { ...passive, passive: false })
  document.addEventListener('touchend', event => end(event, false), passive)
  document.addEventListener('touchcancel', event => end(event, true), passive)
  return () => {
    listening.abort()
    following?.restoreArea?.()
  }
}

const touchOf = ({ changedTouches }: TouchEvent, id: number) =>
  Array.from(changedTouches).find(({ identifier }) => identifier === id)

function willDrag(
  { extent, originX, originY }: Pending,
  { x, y }: { readonly x: number; readonly y: number },
  scroll: ContentScroll | undefined,
  config: SheetConfig,
): boolean {
  if (Math.abs(y - originY) < Math.abs(x - originX)) return false
  if (!scroll) return true
  const { expandOnScroll } = config
  const atLargest = extent >= largestExtent(config) - 0.5
  return whoScrolls({ towardMore: y < originY, scrollAtStart: scroll.atStart, atLargest, expandOnScroll }) === 'sheet'
}
