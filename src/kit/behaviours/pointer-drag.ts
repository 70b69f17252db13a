import { onLostTouch } from './lost-touch.ts'
import { suppressClick } from './suppress-click.ts'

/** Below this a press is still a click. */
const MOVED_PX = 3

export type DragState = {
  /** Where the pointer is. */
  readonly x: number
  readonly y: number
  /** How far it has moved since the last call. */
  readonly movementX: number
  readonly movementY: number
  /** Whether the pointer is locked: then it moves without a position. */
  readonly locked: boolean
  readonly event: PointerEvent
}
export type DragOptions = {
  /** How far the pointer must move on either axis before the drag starts. */
  readonly threshold?: number
  /** False refuses the drag. */
  readonly onStart?: (event: PointerEvent) => boolean | void
  /** Called once a frame at most. */
  readonly onMove?: (drag: DragState) => void
  readonly onEnd?: (event: PointerEvent, cancelled: boolean) => void
  readonly cancelOnEscape?: boolean
  /** Locks the mouse pointer once it has moved. */
  readonly lock?: boolean
}

const starts = new WeakSet<Event>()

/** Whether a drag has followed from this `pointerdown`. */
export const isDragStart = (event: Event): boolean => starts.has(event)

export const pastDragThreshold = (dx: number, dy: number): boolean =>
  Math.abs(dx) >= MOVED_PX || Math.abs(dy) >= MOVED_PX

/** A second finger or pen. */
export const isSecondaryPointer = ({ isPrimary, pointerType }: PointerEvent): boolean =>
  !isPrimary && pointerType !== 'mouse' && pointerType !== ''

/** The mouse was released where the page couldn't see it. */
export const isReleasedMouse = ({ pointerType, buttons }: PointerEvent): boolean =>
  pointerType === 'mouse' && buttons === 0

/** Keeps the browser from dragging a link or an image, which would end the pointer's events. */
export function preventNativeDrag(document: Document, signal: AbortSignal) {
  document.addEventListener('dragstart', event => event.preventDefault(), { capture: true, signal })
}

/** Follows a pointer from its press until it is released. The result ends that without a word. */
export function trackPointerDrag(element: HTMLElement, down: PointerEvent, options: DragOptions): () => void {
  const { threshold = 0, onStart, onMove, onEnd, cancelOnEscape, lock } = options
  const { pointerId } = down
  const document = element.ownerDocument
  const listening = new AbortController()
  const { signal } = listening
  let isStarted = !threshold && !onStart
  let hasMoved = false
  let frame: number | undefined
  let drag: DragState = { x: down.clientX, y: down.clientY, movementX: 0, movementY: 0, locked: false, event: down }

  const isLocked = () => document.pointerLockElement === element
  const deliver = () => {
    if (frame === undefined) return
    cancelAnimationFrame(frame)
    frame = undefined
    const moved = drag
    drag = { ...drag, movementX: 0, movementY: 0 }
    onMove?.(moved)
  }
  const stop = () => {
    if (signal.aborted) return
    listening.abort()
    if (frame !== undefined) cancelAnimationFrame(frame)
    if (element.hasPointerCapture(pointerId)) element.releasePointerCapture(pointerId)
    if (isLocked()) document.exitPointerLock()
  }
  const end = (event: PointerEvent, cancelled: boolean) => {
    deliver()
    if (signal.aborted) return
    stop()
    onEnd?.(event, cancelled)
  }

  const start = (event: PointerEvent) => {
    isStarted = true
    if (onStart?.(event) === false) return stop()
    if (threshold) capturePointer(element, pointerId)
    if (cancelOnEscape) document.addEventListener('keydown', onKeyDown, { capture: true, signal })
  }
  const onPointerMove = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return
    if (isReleasedMouse(event)) return end(event, false)
    const dx = event.clientX - down.clientX
    const dy = event.clientY - down.clientY
    if (!isStarted) {
      if (Math.abs(dx) < threshold && Math.abs(dy) < threshold) return
      start(event)
      if (signal.aborted) return
    }
    if (!hasMoved && pastDragThreshold(dx, dy)) {
      hasMoved = true
      if (lock && down.pointerType === 'mouse') lockPointer(element)
    }
    const locked = isLocked()
    drag = {
      x: event.clientX,
      y: event.clientY,
      movementX: drag.movementX + (locked ? event.movementX : event.clientX - drag.x),
      movementY: drag.movementY + (locked ? event.movementY : event.clientY - drag.y),
      locked,
      event,
    }
    frame ??= requestAnimationFrame(deliver)
  }
  const onPointerUp = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return
    if (hasMoved) suppressClick(document, false, pointerId)
    end(event, false)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    if (hasMoved) suppressClick(document, true, pointerId)
    end(drag.event, true)
  }

  starts.add(down)
  if (!threshold) capturePointer(element, pointerId)
  document.addEventListener('pointermove', onPointerMove, { signal })
  document.addEventListener('pointerup', onPointerUp, { signal })
  document.addEventListener('pointercancel', event => event.pointerId === pointerId && end(event, true), { signal })
  onLostTouch(down, () => end(drag.event, true), signal)
  preventNativeDrag(document, signal)
  if (isStarted) start(down)
  return stop
}

function capturePointer(element: HTMLElement, pointerId: number) {
  try {
    element.setPointerCapture(pointerId)
  } catch {
    // The pointer is gone, or the event was made by a script.
  }
}

function lockPointer(element: HTMLElement) {
  // Browsers refuse it now and then; the drag goes on without.
  void Promise.resolve(element.requestPointerLock()).catch(() => {})
}
