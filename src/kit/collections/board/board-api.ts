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
  const cards = () => Object.values(store.get().value).flat()
  const textOf = (card: string) => context.element('card', card)?.textContent ?? ''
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
    /** The cards with their names. */
    items: () => cards().map(value => ({ value, label: context.options().label?.(value) ?? textOf(value) })),
    /** Moves a card at once. Agents name what they see, and can't move what the person may not pick up. */
    move(card: string, column: string, index = 0): boolean {
      if (!isAgentSource()) return transfer.move(card, column, index)
      const { disabled, listLabel = name => name } = context.options()
      const columns = Object.keys(store.get().value)
      const toColumn = columns.find(name => name === column || isSameText(listLabel(name), column))
      if (toColumn === undefined)
        throw new Error(`No column "${column}". There are ${columns.map(listLabel).join(', ')}.`)
      const named = cards().filter(key => key === card || bare(textOf(key)).includes(bare(card)))
      const [moved] = named
      if (moved === undefined || named.length > 1) {
        throw new Error(`${moved === undefined ? 'No card says' : 'Several cards say'} "${card}".`)
      }
      if (disabled?.(moved)) throw new Error('The person may not move this card.')
      return transfer.move(moved, toColumn, index)
    },
  }
}

const isSameText = (a: string, b: string) => a.toLowerCase() === b.trim().toLowerCase()

/** Names such as "AB-1: Tea" join what stands apart on a card. */
const bare = (text: string) => text.replace(/[\s:]+/g, '')
