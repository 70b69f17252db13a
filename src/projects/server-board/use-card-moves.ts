import { useState } from 'react'
import type { Card } from '#modules/card/data.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { joinScreenCall } from '#src/lib/asked-first.ts'
import type { CardsProject, ServerCardRow } from './server-card-rows.ts'

export type MoveCard = (project: CardsProject, card: Card, to: Card['state']) => Promise<void>

type PendingMove = { readonly to: Card['state']; readonly updatedAt: string }

/** Shows moved cards in their new column until the backend's news of them is there. */
export function useCardMoves(listed: readonly ServerCardRow[], onMoveCard: MoveCard) {
  const [pending, setPending] = useState<ReadonlyMap<string, PendingMove>>(new Map())
  const [problem, setProblem] = useState<string>()
  const rows = listed.map(row => {
    const { card } = row
    const move = pending.get(card.id)
    return move?.updatedAt === card.updatedAt ? { ...row, card: { ...card, state: move.to } } : row
  })

  const move = async (id: string, to: Card['state']) => {
    const row = rows.find(({ card }) => card.id === id)
    if (!row?.project.canEdit || row.card.state === to) return
    const { card, project } = row
    const own: PendingMove = { to, updatedAt: card.updatedAt }
    setProblem(undefined)
    setPending(moves => new Map(moves).set(id, own))
    try {
      await joinScreenCall(true, () => onMoveCard(project, card, to))
    } catch (error) {
      // A later move of the same card stays.
      setPending(moves => (moves.get(id) === own ? new Map([...moves].filter(([other]) => other !== id)) : moves))
      setProblem(failureMessage(error, 'Couldn’t move the card. Try again.'))
    }
  }
  return { rows, problem, move }
}
