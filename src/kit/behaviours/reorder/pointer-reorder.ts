import { blockSelection } from '#kit/behaviours/block-selection.ts'
import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { createDragPreview } from '#kit/editing/drag-preview.ts'
import { createEdgeScroller } from '#kit/editing/edge-scroller.ts'
import { insertionIndex } from '#kit/editing/insertion-index.ts'
import type { ItemLists } from './item-lists.ts'
import type { ItemMove } from './item-move.ts'
import type { ReorderOptions } from './reorder-options.ts'

/** How far the pointer must move before its press is a drag. */
const START_PX = 3

type Elements = ReadonlyMap<string, HTMLElement>
type Reorder = {
  readonly item: ItemMove
  readonly items: Elements
  readonly lists: Elements
  readonly autoScroll: ReorderOptions['createAutoScroll']
}

/** Lets items be dragged; gives what a press on one starts. */
export function createPointerReorder(onDestroy: (callback: () => void) => void, reorder: Reorder) {
  const { item, items, lists, autoScroll } = reorder
  const tracker = createDragTracker(onDestroy)

  return (down: PointerEvent, key: string) => {
    const element = items.get(key)
    if (!element || !tracker.accepts(down)) return
    const draft = item.draft()
    // Puts back an item that was picked up by key: else no item could be dragged.
    if (draft) return draft.pointer ? undefined : item.cancel(false)
    let last = down
    let preview: ReturnType<typeof createDragPreview> | undefined
    let hadFocus = false

    const place = () => {
      const moving = item.draft()
      // Somebody removed the item meanwhile.
      if (!moving) return tracker.cancel()
      const target = dropPlace(last, key, moving.lists, { items, lists })
      if (target) item.moveTo(target.list, target.index)
    }
    /** A page draws the item anew in another list, and browsers lose a finger whose element has left the page. */
    const removals = new MutationObserver(() => {
      if (element.isConnected) return
      element.style.display = 'none'
      preview?.el.append(element)
    })
    const scroller =
      autoScroll === false
        ? undefined
        : createEdgeScroller({ ...autoScroll, ignore: () => items.get(key), onScroll: place })

    // The browser selects from the first move on, before the press is a drag.
    const allowSelection = blockSelection(element.ownerDocument)

    tracker.start(element, down, {
      threshold: START_PX,
      cancelOnEscape: true,
      onStart: () => {
        if (!item.grab(key, true)) {
          allowSelection()
          return false
        }
        hadFocus = containsComposed(element, deepActiveElement(element.ownerDocument))
        preview = createDragPreview(element, { x: down.clientX, y: down.clientY })
        preview.el.removeAttribute('data-moving')
        preview.el.removeAttribute('data-dragging')
        if (down.pointerType === 'touch') removals.observe(element.getRootNode(), { childList: true, subtree: true })
        return true
      },
      onMove: ({ x, y, event }) => {
        last = event
        preview?.move(x, y)
        scroller?.update(x, y)
        place()
      },
      onEnd: (_, isCancelled) => {
        allowSelection()
        scroller?.stop()
        removals.disconnect()
        if (!preview) return
        preview.remove()
        if (isCancelled) item.cancel()
        else item.drop('drag', last)
        if (hadFocus) item.focusLater(key)
      },
    })
  }
}

/** The list nearest to the pointer, and where in it the pointer is among the other items. */
function dropPlace(
  { clientX, clientY }: PointerEvent,
  key: string,
  arrangement: ItemLists,
  { items, lists }: { readonly items: Elements; readonly lists: Elements },
) {
  let nearest: { readonly list: string; readonly distance: number } | undefined
  for (const [list, element] of lists) {
    const distance = distanceTo(element.getBoundingClientRect(), clientX, clientY)
    if (!nearest || distance < nearest.distance) nearest = { list, distance }
  }
  if (!nearest) return undefined
  const centres = (arrangement[nearest.list] ?? []).flatMap(other => {
    const box = other === key ? undefined : items.get(other)?.getBoundingClientRect()
    return box ? [box.top + box.height / 2] : []
  })
  return { list: nearest.list, index: insertionIndex(centres, clientY) }
}

function distanceTo({ left, right, top, bottom }: DOMRect, x: number, y: number): number {
  return Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))
}
