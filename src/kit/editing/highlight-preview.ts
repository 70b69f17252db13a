import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { announce } from '#kit/collections/announcer.ts'
import type { ChangeRequest } from '#kit/core/state/change.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import type { Store } from '#kit/core/state/store.ts'

export type HighlightPreviewOptions<Key extends string> = {
  /** The state key of the previewed item's key. */
  readonly key: Key
  /** The slot of the items. */
  readonly slot: string
  readonly choose: (item: string, details: ChangeRequest) => unknown
  /** Writes the preview in place of the store; false when it was refused. */
  readonly set?: (item: string | null, details: ChangeRequest) => boolean
  /** The chosen item, which needs no preview. */
  readonly value?: () => string | null | undefined
  readonly disabled?: (item: string) => boolean
  readonly label?: (item: string) => string
  /** What is announced of an item that the keyboard reached. */
  readonly message?: (label: string) => string
}
type Context<Key extends string> = Pick<ComponentContext, 'parts' | 'onDestroy'> & {
  readonly store: Store<{ [key in Key]: string | null }>
}

/** Previews the highlighted item of a component, until it is chosen or left. */
export function createHighlightPreview<Key extends string>(
  context: Context<Key>,
  options: HighlightPreviewOptions<Key>,
) {
  const { store } = context
  const { key, slot, choose: onChoose, value, disabled } = options
  const { label = item => item, message = text => `Previewing ${text}. Enter to keep it.` } = options
  const tracker = createDragTracker(callback => context.onDestroy(callback))
  let isDragging = false

  const preview = (): string | null => store.get()[key]
  const write = (item: string | null, details: ChangeRequest): boolean => {
    if (options.set) return options.set(item, details)
    store.set({ [key]: item } as Partial<typeof store.raw>)
    return true
  }
  const show = (item: string | null | undefined, details: ChangeRequest = { reason: 'imperative' }): boolean => {
    const next = !item || disabled?.(item) || item === value?.() ? null : item
    if (next === preview() || !write(next, details)) return false
    if (next && details.reason === 'list-navigation') announce(message(label(next)))
    return true
  }
  const clear = (details: ChangeRequest = { reason: 'imperative' }) => {
    if (preview() !== null) write(null, details)
  }
  const choose = (item: string | null = preview(), { event }: { readonly event?: Event } = {}): unknown => {
    if (!item || disabled?.(item)) return false
    const details: ChangeRequest = { reason: 'item-press', event }
    const result = onChoose(item, details)
    clear(details)
    return result
  }

  return {
    show,
    clear,
    choose,
    /** Whether a press is under way. */
    dragging: () => isDragging,
    /** Previews what the pointer is over until it is released, which chooses it. */
    pointerdown: (down: PointerEvent, pressed: string, element: HTMLElement) => {
      if (!tracker.accepts(down)) return
      down.preventDefault()
      const boxes = context
        .parts()
        .flatMap(part =>
          part.slot === slot && part.el?.isConnected ? { item: part.key, box: part.el.getBoundingClientRect() } : [],
        )
      const itemAt = (x: number, y: number) => boxes.find(({ box }) => isInside(box, x, y))?.item
      isDragging = true
      show(pressed, { reason: 'item-hover', event: down })
      tracker.start(element, down, {
        cancelOnEscape: true,
        onMove: ({ x, y, event }) => show(itemAt(x, y), { reason: 'item-hover', event }),
        onEnd: (event, cancelled) => {
          isDragging = false
          const item = cancelled ? undefined : itemAt(event.clientX, event.clientY)
          if (item && item !== value?.()) choose(item, { event })
          else clear({ reason: item ? 'item-press' : 'focus-out', event })
        },
      })
    },
    /** Whether the key was one of the preview's. */
    keydown: (event: KeyboardEvent, focused: string): boolean => {
      if (event.key === 'Enter' || event.key === ' ') choose(preview() ?? focused, { event })
      else if (event.key === 'Escape' && preview() !== null) clear({ reason: 'escape-key', event })
      else return false
      event.preventDefault()
      return true
    },
  }
}

const isInside = ({ left, right, top, bottom }: DOMRect, x: number, y: number) =>
  x >= left && x <= right && y >= top && y <= bottom
