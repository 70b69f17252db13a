import type { ItemLists } from '#kit/behaviours/reorder/item-lists.ts'
import { createKeyboardReorder } from '#kit/behaviours/reorder/keyboard-reorder.ts'
import { reorderAnnouncement } from '#kit/behaviours/reorder/reorder-announcement.ts'
import type { ReorderDraft } from '#kit/behaviours/reorder/reorder-options.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import type { BoardOptions } from './board.ts'

/** The keys of the cards in each column, in order. */
export type BoardValue = ItemLists
/** A move in progress. */
export type BoardMove = ReorderDraft

export type BoardState = {
  value: BoardValue
  moving: BoardMove | null
  /** Some pointer of the device is a finger, and cards have handles for it. */
  grip: boolean
}

export function createBoardApi(context: ComponentContext<BoardOptions, BoardState>) {
  const { store } = context
  const change = createChange(context)
  const transfer = createKeyboardReorder(context, {
    key: 'value',
    draft: 'moving',
    set: (value, details) => change('value', value, details),
    order: () => context.options().order ?? Object.keys(store.get().value),
    accepts: (card, column) => context.options().accepts?.(card, column) ?? true,
    disabled: card => context.options().disabled?.(card) ?? false,
    label: card => context.options().label?.(card),
    listLabel: column => context.options().listLabel?.(column) ?? column,
    message: event => (context.options().message ?? reorderAnnouncement)(event),
  })

  const hasFocus = (card: string) => {
    const element = context.element('card-action', card) ?? context.element('card', card)
    return element !== undefined && containsComposed(element, deepActiveElement(element.ownerDocument))
  }
  const timers = new Set<ReturnType<typeof setTimeout>>()
  context.onDestroy(() => timers.forEach(clearTimeout))

  return {
    transfer,
    /** The focus has left a card: a move by keyboard ends with it, unless the move itself has drawn the card anew. */
    leave: (card: string) => {
      const isMoved = () => {
        const { moving } = store.get()
        return moving?.key === card && !moving.pointer
      }
      if (!isMoved()) return
      const timer = setTimeout(() => {
        timers.delete(timer)
        if (isMoved() && !hasFocus(card)) transfer.cancel(false)
      })
      timers.add(timer)
    },
    /** Moves a card at once. Agents can't move one that the person may not pick up. */
    move: (card: string, column: string, index: number): boolean =>
      !(isAgentSource() && context.options().disabled?.(card)) && transfer.move(card, column, index),
  }
}
