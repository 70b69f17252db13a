import { type ComponentProps, useMemo, useState } from 'react'
import type { Board } from '#design/board/board.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardMoveCommands, isCardState } from '#modules/card/labels.ts'
import { cardRecords } from '#modules/card/records.ts'
import { isUnsent, withoutTwins } from '#modules/card/unsent.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { dropOrder } from './drop-order.ts'

const MOVED_SINCE = 'Somebody else has moved it since.'

type Problem = { readonly title: string; readonly detail: string }
type OnMove = NonNullable<ComponentProps<typeof Board>['onValueChange']>

/** The cards of a project, and what a board does with them. */
export function useProjectCards(projectId: string) {
  const { collections, commands } = useRecords(cardRecords)
  const { status, data } = useRows(collections.Card, { projectId })
  const cards = useMemo(() => withoutTwins(data, told), [data])
  const [problem, setProblem] = useState<Problem>()
  const [removeFailed, setRemoveFailed] = useState<string>()
  const direct = { direct: true }

  const move = async (...[columns, { key: id, from, to }]: Parameters<OnMove>) => {
    if (!isCardState(from) || !isCardState(to)) return
    const placeable = cards.filter(card => !isUnsent(card))
    const shown = (columns[to] ?? []).filter(other => placeable.some(card => card.id === other))
    const [order, ...others] = dropOrder({ id, state: to, shown, index: shown.indexOf(id) }, placeable)
    const moved =
      from === to
        ? commands.place({ projectId, id, order })
        : commands[cardMoveCommands[to]]({ projectId, id, order }, { replaces: { state: from } })
    const placed = others.map(other => commands.place({ projectId, ...other }))
    const settled = await Promise.all([moved, ...placed].map(({ result }) => result))
    const failed = settled.find(({ ok }) => !ok)
    if (!failed || failed.ok) return
    const detail = isOvertaken(failed.error) ? MOVED_SINCE : 'It’s back where it was. Try again in a moment.'
    setProblem({ title: 'Couldn’t move the card', detail })
  }
  return {
    cards,
    /** What an unsent card has become. */
    madeFrom: (unsent: Card) => cards.find(card => withoutTwins([unsent, card], told).length === 1),
    status,
    retry: () => collections.Card.restart(),
    problem,
    move: ((...drop) => void move(...drop)) satisfies OnMove,
    /** Answers whether there is a new card, which shows at once. */
    add: async (title: string, requestId: string): Promise<boolean> => {
      setProblem(undefined)
      const { ok } = await commands.create({ projectId, title }, { requestId }).result
      if (!ok) setProblem({ title: 'Couldn’t add the card', detail: 'Try again in a moment.' })
      return ok
    },
    /** Answers whether it is gone. It goes from the board at once, and comes back when that fails. */
    remove: async (id: string): Promise<boolean> => {
      setRemoveFailed(undefined)
      const { ok } = await commands.remove({ projectId, id }, direct).result
      if (!ok) setRemoveFailed(id)
      return ok
    },
    removeFailed,
  }
}

const told = ({ title, createdAt }: Card) => ({ text: title, at: createdAt })
