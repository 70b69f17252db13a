import { type ItemLists, placeOf } from './item-lists.ts'

/** A step of a move, as it is spoken. */
export type ReorderEvent = {
  readonly type: 'grab' | 'move' | 'drop' | 'cancel'
  readonly key: string
  readonly label: string
  /** The spoken name of the list. */
  readonly list: string
  /** Counted from 1. */
  readonly position: number
  readonly total: number
}
type Names = {
  readonly label: (key: string) => string
  readonly listLabel?: (list: string) => string
}

export function reorderEvent(type: ReorderEvent['type'], key: string, lists: ItemLists, names: Names): ReorderEvent {
  const { list, index } = placeOf(lists, key) ?? { list: '', index: -1 }
  return {
    type,
    key,
    label: names.label(key),
    list: names.listLabel?.(list) ?? list,
    position: index + 1,
    total: lists[list]?.length ?? 0,
  }
}

/** The text that is spoken unless the page has its own. */
export function reorderAnnouncement({ type, label, list, position, total }: ReorderEvent): string {
  const place = `${list}, position ${position} of ${total}`
  if (type === 'grab') return `Picked up ${label}, ${place}.`
  if (type === 'move') return `${label}, ${place}.`
  if (type === 'drop') return `Dropped ${label} in ${place}.`
  return `Moved ${label} back to ${place}.`
}
