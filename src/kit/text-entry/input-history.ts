import { hasModifier } from '#kit/core/input/page.ts'
import { isComposing } from '#kit/core/parts/part-handlers.ts'
import { createCaretRect } from './field-caret-rect.ts'
import { isTextField } from './text-control.ts'

export type InputHistoryOptions = {
  /** Earlier entries, the oldest first. */
  readonly entries: () => readonly string[] | undefined
  readonly read: () => string
  /** Puts a text into the field; false refuses it. */
  readonly write: (text: string, event: KeyboardEvent) => unknown
  /** Lets edits follow their entries when the list changes. */
  readonly getEntryKey?: (entry: string) => unknown
  /** Whether the caret is where the key has nowhere else to go. */
  readonly atEdge?: (direction: Direction, event: KeyboardEvent) => boolean
}
type Direction = 'up' | 'down'

const DIRECTIONS: { readonly [key: string]: Direction | undefined } = { ArrowUp: 'up', ArrowDown: 'down' }

/** Recalls what was entered earlier with ArrowUp and ArrowDown, and keeps what the person makes of it. */
export function createInputHistory(options: InputHistoryOptions) {
  const { read, write, getEntryKey, atEdge = isAtEdge } = options
  const list = () => [...(options.entries() ?? [])]
  let entries = list()
  /** After the last entry stands the text that isn't finished yet. */
  let cursor = entries.length
  let edits = new Map<number, string>()

  const reset = () => {
    entries = list()
    cursor = entries.length
    edits = new Map()
  }
  const renew = () => {
    const next = list()
    if (next.length === entries.length && next.every((entry, index) => Object.is(entry, entries[index]))) return
    if (!getEntryKey) return reset()
    const places = new Map(next.map((entry, index) => [getEntryKey(entry), index]))
    const moved = new Map(entries.map((entry, index) => [index, places.get(getEntryKey(entry))]))
    moved.set(entries.length, next.length)
    edits = new Map(
      Array.from(edits).flatMap(([index, text]) => {
        const place = moved.get(index)
        return place === undefined ? [] : [[place, text]]
      }),
    )
    cursor = moved.get(cursor) ?? next.length
    entries = next
  }
  const move = (direction: Direction, event: KeyboardEvent): boolean => {
    renew()
    const target = cursor + (direction === 'up' ? -1 : 1)
    if (target < 0 || target > entries.length) return false
    edits.set(cursor, read())
    const text = edits.get(target) ?? entries[target] ?? ''
    if (write(text, event) === false) return false
    cursor = target
    if (isTextField(event.target)) event.target.setSelectionRange(event.target.value.length, event.target.value.length)
    return true
  }

  return {
    /** Whether the key recalled something. */
    keydown: (event: KeyboardEvent): boolean => {
      const direction = DIRECTIONS[event.key]
      const isTaken = !direction || event.defaultPrevented || hasModifier(event) || isComposing(event)
      if (isTaken || isBusy(event.target) || !atEdge(direction, event) || !move(direction, event)) return false
      event.preventDefault()
      return true
    },
    reset,
  }
}

/** The field takes no text, or the arrow keys belong to its open list. */
const isBusy = (target: EventTarget | null) =>
  target instanceof Element && target.matches(':is(input, textarea)[readonly], [aria-expanded="true"], [data-open]')

function isAtEdge(direction: Direction, { target }: KeyboardEvent): boolean {
  if (!isTextField(target)) return true
  if (target instanceof HTMLInputElement) return ['text', 'search', 'url', 'tel'].includes(target.type)
  const { value, selectionStart: caret, selectionEnd } = target
  if (caret !== selectionEnd) return false
  const edge = direction === 'up' ? 0 : value.length
  if (caret === edge) return true
  if (value.slice(Math.min(caret, edge), Math.max(caret, edge)).includes('\n')) return false
  const rectAt = createCaretRect(target)
  return rectAt(caret)?.y === rectAt(edge)?.y
}
