import { isSecondaryPointer } from '#kit/behaviours/pointer-drag.ts'
import { isOnScrollbar } from '#kit/behaviours/scrollbar.ts'
import { suppressClick } from '#kit/behaviours/suppress-click.ts'
import { injectStyles } from '#kit/core/parts/inject-styles.ts'
import { hitHandles, type PointerPlace } from './handle-hits.ts'

export type Axis = 'x' | 'y'
export type PointerHandle = {
  readonly element: HTMLElement
  /** The group that the handle belongs to. */
  readonly root: () => Element | undefined
  /** Where the handle can be moved; nothing while it can't. */
  readonly axis: () => Axis | undefined
  readonly cursor: () => string
  readonly hover: (isHovering: boolean) => void
  /** Begins a drag, if the group has none; `onMove` is called with each step, `onEnd` in any case. */
  readonly start: (down: PointerEvent, callbacks: { readonly onMove: () => void; readonly onEnd: () => void }) => void
}

const pages = new WeakMap<Document, ReturnType<typeof watchPointer>>()

/** Lets the pointer take hold of the handle, also beside it. One set of listeners serves all handles of a document. */
export function registerHandle(handle: PointerHandle): () => void {
  const document = handle.element.ownerDocument
  const page = pages.get(document) ?? watchPointer(document)
  pages.set(document, page)
  return page.add(handle)
}

function watchPointer(document: Document) {
  const handles = new Set<PointerHandle>()
  let hovered: readonly PointerHandle[] = []
  const active = new Set<PointerHandle>()
  let isTouch = false
  let place: PointerPlace | undefined
  let touchBlocker: AbortController | undefined

  const showCursor = () => {
    const involved = active.size > 0 ? [...active] : hovered
    const isShown = involved.length > 0 && !(active.size > 0 && isTouch)
    const cursor = involved.length > 1 ? 'move' : involved[0]?.cursor()
    injectStyles(document, 'ui-sdk-resizable', isShown && cursor ? cursorRule(cursor, active.size > 0) : '')
  }
  const setHovered = (next: readonly PointerHandle[]) => {
    const left = hovered.filter(handle => !next.includes(handle))
    const entered = next.filter(handle => !hovered.includes(handle))
    if (left.length === 0 && entered.length === 0) return
    hovered = next
    for (const handle of left) handle.hover(false)
    for (const handle of entered) handle.hover(true)
    showCursor()
  }
  const findHovered = () => {
    if (place && active.size === 0) setHovered(hitHandles(handles, place))
    place = undefined
  }
  const end = (handle: PointerHandle) => {
    active.delete(handle)
    if (active.size === 0) touchBlocker?.abort()
    showCursor()
  }

  document.addEventListener('pointerdown', down => {
    if (down.button !== 0 || isSecondaryPointer(down) || down.defaultPrevented || handles.size === 0) return
    const { target, pointerId, pointerType } = down
    const hit = hitHandles(handles, placeOf(down))
    if (hit.length === 0) return
    const isOnHandle = hit.some(({ element }) => target instanceof Node && element.contains(target))
    if (!isOnHandle && isOnScrollbar(down, target)) return
    down.preventDefault()
    if (!isOnHandle) suppressClick(document, true, pointerId)
    isTouch = pointerType === 'touch'
    if (isTouch) {
      touchBlocker = new AbortController()
      const options = { capture: true, passive: false, signal: touchBlocker.signal }
      document.addEventListener('touchmove', event => event.preventDefault(), options)
    }
    for (const handle of hit) active.add(handle)
    for (const handle of hit) handle.start(down, { onMove: showCursor, onEnd: () => end(handle) })
    showCursor()
  })
  document.addEventListener(
    'pointermove',
    event => {
      if (event.buttons !== 0 || active.size > 0 || handles.size === 0) return
      if (!place) requestAnimationFrame(findHovered)
      place = placeOf(event)
    },
    { passive: true },
  )
  document.documentElement.addEventListener('pointerleave', () => {
    place = undefined
    setHovered([])
  })

  return {
    add: (handle: PointerHandle): (() => void) => {
      handles.add(handle)
      return () => {
        handles.delete(handle)
        setHovered(hovered.filter(other => other !== handle))
      }
    },
  }
}

const placeOf = ({ clientX, clientY, pointerType }: PointerEvent): PointerPlace => ({
  x: clientX,
  y: clientY,
  isCoarse: pointerType !== 'mouse',
})

/** The pointer keeps its look wherever it gets, and during a drag nothing under it takes part. */
function cursorRule(cursor: string, isDragging: boolean): string {
  const dragging = isDragging ? 'user-select: none !important; -webkit-user-select: none !important;' : ''
  const frames = isDragging ? 'iframe { pointer-events: none !important }' : ''
  return `*, *::before, *::after { cursor: ${cursor} !important; ${dragging} } ${frames}`
}
