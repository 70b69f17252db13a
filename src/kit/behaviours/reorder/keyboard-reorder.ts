import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { isFocusVisible } from '#kit/core/input/modality.ts'
import type { Store } from '#kit/core/state/store.ts'
import { createItemMove, type ReorderState } from './item-move.ts'
import { createPointerReorder } from './pointer-reorder.ts'
import { onReorderKey } from './reorder-keys.ts'
import type { ReorderDraft, ReorderOptions } from './reorder-options.ts'

type Context<Key extends string, DraftKey extends string> = Pick<ComponentContext, 'onDestroy'> & {
  readonly store: Store<ReorderState<Key, DraftKey>>
}

/** Lets the items of a component be moved within and between its lists, by keyboard and by pointer. */
export function createKeyboardReorder<Key extends string, DraftKey extends string>(
  context: Context<Key, DraftKey>,
  options: ReorderOptions<Key, DraftKey>,
) {
  const items = new Map<string, HTMLElement>()
  const lists = new Map<string, HTMLElement>()
  const item = createItemMove(context.store, options, items)
  type State = ReorderState<Key, DraftKey>
  const draftIn = (state: State): ReorderDraft | null => state[options.draft]

  return {
    /** Register the elements of lists and items; the results end that. */
    bindList: (element: HTMLElement, list: string) => register(lists, list, element),
    bindItem: (element: HTMLElement, key: string) => {
      const stop = onRemovedWithFocus(element, () => isFocusVisible() && item.focusLater(key))
      const end = register(items, key, element)
      return () => {
        stop()
        end()
      }
    },
    /** What to show: the move in progress, else what is committed. */
    lists: (state: State) => draftIn(state)?.lists ?? state[options.key],
    moving: (state: State, key: string) => draftIn(state)?.key === key,
    /** Whether a pointer moves the item. */
    dragging: (state: State, key: string) => {
      const draft = draftIn(state)
      return draft?.pointer === true && draft.key === key
    },
    /** Whether the key was one of the move's. */
    keydown: (event: KeyboardEvent, key: string) => onReorderKey(event, key, { item, order: options.order }),
    pointerdown: createPointerReorder(callback => context.onDestroy(callback), {
      item,
      items,
      lists,
      autoScroll: options.createAutoScroll,
    }),
    grab: (key: string) => item.grab(key, false),
    moveTo: item.moveTo,
    drop: (event?: Event) => item.drop('move-key', event),
    /** Brings the focus back to the item unless told otherwise. */
    cancel: (refocus?: boolean) => item.cancel(refocus),
    /** Moves an item at once. */
    move: item.move,
  }
}

function register(elements: Map<string, HTMLElement>, key: string, element: HTMLElement): () => void {
  elements.set(key, element)
  return () => {
    // The next element may be there before the last one goes.
    if (elements.get(key) === element) elements.delete(key)
  }
}

/**
 * Somebody else may move an item while it has the focus. Drawn anew in another list, it gets that back: the next key isn't
 * meant for what stood beside it. The result is called when the element has gone.
 */
function onRemovedWithFocus(element: HTMLElement, callback: () => void): () => void {
  let isLosing = false
  const onFocusOut = () => {
    isLosing = true
    queueMicrotask(() => (isLosing = false))
  }
  element.addEventListener('focusout', onFocusOut)
  return () => {
    element.removeEventListener('focusout', onFocusOut)
    if (isLosing && !element.isConnected) callback()
  }
}
