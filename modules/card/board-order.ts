import type { Card } from './data.ts'

/** The ids of the cards in each column, from top to bottom. */
export function boardColumns(cards: readonly Card[]): Record<Card['state'], string[]> {
  const columns: Record<Card['state'], string[]> = { open: [], inProgress: [], blocked: [], done: [] }
  const sorted = [...cards].sort((a, b) => a.order - b.order || a.createdAt.localeCompare(b.createdAt))
  for (const { id, state } of sorted) columns[state].push(id)
  return columns
}

/** The order of a card that was dropped at an index of a column, between its neighbours there. */
export function orderAtIndex(column: readonly string[], index: number, orders: ReadonlyMap<string, number>): number {
  const before = orders.get(column[index - 1] ?? '')
  const after = orders.get(column[index + 1] ?? '')
  if (before !== undefined && after !== undefined) return (before + after) / 2
  if (after !== undefined) return after - 1
  return before === undefined ? 1 : before + 1
}
