import { isRtl } from '#kit/core/input/page.ts'
import type { ItemMove } from './item-move.ts'
import { placeOf } from './item-lists.ts'
import type { ReorderDraft } from './reorder-options.ts'

type Reorder = {
  readonly item: ItemMove
  /** The ids of the lists from left to right. */
  readonly order?: () => readonly string[]
}

/** Picks the focused item up, moves it and puts it down; gives whether the key was one of the move's. */
export function onReorderKey(event: KeyboardEvent, key: string, reorder: Reorder): boolean {
  const { item } = reorder
  const draft = item.draft()
  if (event.defaultPrevented || draft?.pointer) return draft !== null
  if (draft) {
    if (onDraftKey(event, draft, reorder)) event.preventDefault()
    return true
  }
  if (!isPress(event) || hasModifier(event) || !item.canGrab(key)) return false
  event.preventDefault()
  if (!event.repeat) item.grab(key, false)
  return true
}

/** Whether the key did something that the browser must not add to. */
function onDraftKey(event: KeyboardEvent, { key, lists }: ReorderDraft, { item, order }: Reorder): boolean {
  const place = placeOf(lists, key)
  if (!place) return false
  const { list, index } = place
  if (isPress(event)) {
    // A key that is held must not drop what it has just picked up.
    if (!event.repeat) item.drop('move-key', event)
    return true
  }
  switch (event.key) {
    case 'Tab':
      item.cancel(false)
      return false
    case 'Escape':
      event.stopPropagation()
      item.cancel()
      return true
    case 'ArrowUp':
      item.moveTo(list, index - 1)
      return true
    case 'ArrowDown':
      item.moveTo(list, index + 1)
      return true
    case 'Home':
      item.moveTo(list, 0)
      return true
    case 'End':
      item.moveTo(list, Infinity)
      return true
    case 'ArrowLeft':
    case 'ArrowRight': {
      if (hasModifier(event)) return false
      const isBackwards = (event.key === 'ArrowLeft') !== isInRtl(event.target)
      const ids = order?.() ?? Object.keys(lists)
      const ahead = isBackwards ? ids.toReversed() : ids
      ahead.slice(ahead.indexOf(list) + 1).some(next => item.moveTo(next, index))
      return true
    }
    default:
      return false
  }
}

const isInRtl = (target: EventTarget | null) => target instanceof Element && isRtl(target)
const isPress = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter'
const hasModifier = ({ altKey, ctrlKey, metaKey }: KeyboardEvent) => altKey || ctrlKey || metaKey
