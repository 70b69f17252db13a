import { boardColumns, orderAtIndex } from '#modules/card/board-order.ts'
import type { Card } from '#modules/card/data.ts'

type CardOrder = { readonly id: string; readonly order: number }

type Drop = {
  readonly id: string
  readonly state: Card['state']
  /** The ids that the column shows after the move. A search may hide others. */
  readonly shown: readonly string[]
  readonly index: number
}

/** The order of a dropped card, and new ones for cards below it that had the same order as the one above. */
export function dropOrder(
  { id, state, shown, index }: Drop,
  cards: readonly Card[],
): readonly [number, ...CardOrder[]] {
  const orders = new Map(cards.map(card => [card.id, card.order]))
  const order = orderAtIndex(shown, index, orders)
  const below = shown[index + 1]
  if (below === undefined || orders.get(below) !== order) return [order]

  // Between equals there is no room: the card would jump to where the time of its making puts it.
  const column = boardColumns(cards)[state].filter(other => other !== id)
  const rest = column.slice(column.indexOf(below))
  const tied = rest.filter(other => orders.get(other) === order)
  const next = orders.get(rest[tied.length] ?? '') ?? order + tied.length + 2
  const step = (next - order) / (tied.length + 2)
  return [order + step, ...tied.map((other, at) => ({ id: other, order: order + step * (at + 2) }))]
}
