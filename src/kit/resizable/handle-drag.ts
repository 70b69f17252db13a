import { trackPointerDrag } from '#kit/behaviours/pointer-drag.ts'
import { isRtl } from '#kit/core/input/page.ts'
import type { PointerHandle } from './handle-pointer.ts'
import type { LayoutChanges } from './layout-changes.ts'
import { normalizeLayout } from './layouts.ts'
import { moveHandle } from './move-handle.ts'
import type { PanelGroup } from './panel-group.ts'
import { isGroupDisabled, type ResizableContext } from './resizable-state.ts'

/** Drags the handles of a group, one at a time. */
export function createHandleDrag({ store }: ResizableContext, changes: LayoutChanges, group: PanelGroup) {
  let running: { readonly key: string; readonly stop: () => void } | undefined

  const start = (
    element: HTMLElement,
    key: string,
    ...[down, { onMove, onEnd }]: Parameters<PointerHandle['start']>
  ) => {
    const handle = store.get().handles[key]
    if (running || handle === undefined || isGroupDisabled(store.get())) return onEnd()
    const isVertical = store.get().orientation === 'vertical'
    const direction = !isVertical && isRtl(element) ? -1 : 1
    group.readPanels()
    const base = changes.current()
    /** The rest of a drag that is called off is undone; one that the browser ends stays. */
    const end = (event: PointerEvent, isCalledOff: boolean) => {
      const request = { reason: 'drag', event } as const
      running = undefined
      store.set({ dragging: null })
      const last = isCalledOff ? base : changes.current()
      changes.change(normalizeLayout(last, store.get().constraints), request, base)
      changes.commit(base, request)
      onEnd()
    }
    store.set({ dragging: key })
    const stop = trackPointerDrag(element, down, {
      cancelOnEscape: true,
      onMove: ({ x, y, event }) => {
        const distance = isVertical ? y - down.clientY : x - down.clientX
        const delta = (direction * distance * 100) / group.length()
        const { constraints, fixedHandles } = store.get()
        const next = moveHandle(base, constraints, handle, delta, 0.5, fixedHandles)
        changes.change(next, { reason: 'drag', event }, base)
        onMove()
      },
      onEnd: (event, cancelled) => end(event, cancelled && event.type !== 'pointercancel'),
    })
    running = {
      key,
      stop: () => {
        stop()
        end(down, false)
      },
    }
  }
  return {
    start,
    /** Ends the drag of the handle, or whichever there is, where it stands. */
    stop: (key = running?.key) => {
      if (running?.key === key) running?.stop()
    },
  }
}
