import { isDragStart, isReleasedMouse } from '#kit/behaviours/pointer-drag.ts'
import { suppressClick } from '#kit/behaviours/suppress-click.ts'
import { createVelocityTracker } from '#kit/behaviours/velocity.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import type { PointerSheetDriver } from './pointer-sheet-driver.ts'
import { pointAlong } from './sheet-side.ts'

/** Lets a mouse or a pen drag the sheet. */
export function followPresses(driver: PointerSheetDriver): () => void {
  const { sheet } = driver.context
  let stop: (() => void) | undefined
  const onDown = (down: PointerEvent) => {
    driver.lastPress = down
    if (stop || down.pointerType === 'touch' || down.button !== 0 || down.defaultPrevented) return
    if (!driver.accepts(down.target) || !driver.context.canMouseDrag(down.target)) return
    stop = followPress(driver, down, () => {
      stop = undefined
    })
  }
  sheet.addEventListener('pointerdown', onDown)
  return () => {
    sheet.removeEventListener('pointerdown', onDown)
    stop?.()
  }
}

function followPress(driver: PointerSheetDriver, down: PointerEvent, onEnd: () => void): () => void {
  const { context, state } = driver
  const { sheet } = context
  const { pointerId } = down
  const document = sheet.ownerDocument
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const speed = createVelocityTracker({ horizon: context.config().physics.velocityHorizon })
  const caughtOnItsWayTo = state.phase === 'settling' ? driver.target() : null
  let restoreSelecting: (() => void) | undefined

  const stop = () => {
    listening.abort()
    restoreSelecting?.()
    onEnd()
  }
  const release = (event: PointerEvent, velocity: number) => {
    if (restoreSelecting) suppressClick(document, false, pointerId)
    stop()
    driver.dispatch({ type: 'up', time: event.timeStamp, velocity }, event)
  }
  const leaveToOther = (event: PointerEvent) => {
    if (caughtOnItsWayTo === null) return release(event, 0)
    stop()
    driver.resume(caughtOnItsWayTo)
  }
  const startDragging = () => {
    document.getSelection()?.removeAllRanges()
    restoreSelecting = setStyleProperty(sheet, 'user-select', 'none')
    try {
      sheet.setPointerCapture(pointerId)
    } catch {
      // The pointer is gone, or the event was made by a script.
    }
  }
  const onMove = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return
    // A control inside the sheet, such as a slider, has taken the press for a drag of its own.
    if (isDragStart(down)) return leaveToOther(event)
    if (isReleasedMouse(event)) return release(event, 0)
    const samples = event.getCoalescedEvents()
    for (const sample of samples.length > 0 ? samples : [event]) {
      speed.add(sample.timeStamp, pointAlong(context.side(), sample).y)
    }
    driver.dispatch({ type: 'move', time: event.timeStamp, ...pointAlong(context.side(), event) }, event)
    if (driver.state.phase === 'dragging' && !restoreSelecting) startDragging()
  }

  document.addEventListener('pointermove', onMove, options)
  document.addEventListener(
    'pointerup',
    event => event.pointerId === pointerId && release(event, speed.velocity(event.timeStamp)),
    options,
  )
  document.addEventListener('pointercancel', event => event.pointerId === pointerId && release(event, 0), options)
  const point = pointAlong(context.side(), down)
  const pointer = down.pointerType === 'pen' ? 'pen' : 'mouse'
  speed.add(down.timeStamp, point.y)
  driver.dispatch({ type: 'down', time: down.timeStamp, ...point, pointer }, down)
  return stop
}
