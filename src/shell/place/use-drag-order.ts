import { type PointerEvent, type RefCallback, useEffect, useState } from 'react'
import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { createDragPreview } from '#kit/editing/drag-preview.ts'
import { insertionIndex } from '#kit/editing/insertion-index.ts'
import { useSteady } from '#src/lib/use-steady.ts'

const START_PX = 4

type DragOrder = {
  readonly ids: readonly string[]
  /** Shows the order while the pointer moves. */
  readonly onArrange: (ids: readonly string[]) => void
  /** The item was let go; else the drag was given up. */
  readonly onEnd: (isDropped: boolean) => void
}

/** Lets a vertical list be dragged into another order. */
export function useDragOrder(order: DragOrder) {
  const latest = useSteady({ onArrange: order.onArrange, onEnd: order.onEnd, ids: () => order.ids })
  const [{ tracker, elements, refs }] = useState(() => ({
    tracker: createDragTracker(),
    elements: new Map<string, HTMLElement>(),
    refs: new Map<string, RefCallback<HTMLElement>>(),
  }))
  useEffect(() => () => tracker.cancel(), [tracker])

  function arrange(id: string, y: number) {
    const ids = latest.ids()
    const others = ids.filter(other => other !== id)
    const centres = others.flatMap(other => {
      const box = elements.get(other)?.getBoundingClientRect()
      return box ? [box.top + box.height / 2] : []
    })
    const next = others.toSpliced(insertionIndex(centres, y), 0, id)
    if (next.some((other, index) => other !== ids[index])) latest.onArrange(next)
  }

  return {
    /** For the element that moves. */
    refOf(id: string): RefCallback<HTMLElement> {
      const known = refs.get(id)
      if (known) return known
      const ref: RefCallback<HTMLElement> = element => {
        if (element) elements.set(id, element)
        else elements.delete(id)
      }
      refs.set(id, ref)
      return ref
    },
    /** For the part that it is dragged by. */
    startDrag(id: string, { nativeEvent: down }: PointerEvent) {
      const element = elements.get(id)
      if (!element || down.pointerType === 'touch' || !tracker.accepts(down)) return
      let preview: ReturnType<typeof createDragPreview> | undefined
      tracker.start(element, down, {
        threshold: START_PX,
        cancelOnEscape: true,
        onStart() {
          preview = createDragPreview(element, { x: down.clientX, y: down.clientY })
          element.style.opacity = '0.4'
        },
        onMove({ y, event }) {
          preview?.move(down.clientX, event.clientY)
          arrange(id, y)
        },
        onEnd(_, isCancelled) {
          if (!preview) return
          preview.remove()
          element.style.removeProperty('opacity')
          latest.onEnd(!isCancelled)
        },
      })
    },
  }
}
