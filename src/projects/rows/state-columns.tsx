import { type ComponentProps, type ReactNode, useCallback, useState } from 'react'
import { Board, MwBoardColumn, MwBoardColumnHeader, MwBoardEmpty, MwBoardList } from '#design/board/board.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { cardStates } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus, isCardState } from '#modules/card/labels.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { deepEqual } from '#src/lib/deep-equal.ts'

type BoardProps = ComponentProps<typeof Board>

type StateColumnsProps = {
  /** The ids of the cards by their state, in their order. */
  readonly columns: Readonly<Record<string, readonly string[]>>
  readonly titleOf: (cardId: string) => string | undefined
  readonly canMove: (cardId: string) => boolean
  readonly onMove: NonNullable<BoardProps['onValueChange']>
  /** Draws a card. */
  readonly face: (cardId: string) => ReactNode
}

/** A board with a column for each state of a card. */
export function StateColumns({ columns, titleOf, canMove, onMove, face }: StateColumnsProps) {
  // A board with other options draws all of its cards again.
  const [held, setHeld] = useState(columns)
  const value = held === columns || deepEqual(held, columns) ? held : columns
  if (value !== held) setHeld(value)
  const { move, label } = useSteady({
    move: onMove,
    label: (id: string) => titleOf(id) ?? id,
  })
  const isFixed = useCallback((id: string) => !canMove(id), [canMove])
  return (
    <Board
      aria-label="Cards board"
      value={value}
      order={cardStates}
      onValueChange={move}
      disabled={isFixed}
      label={label}
      listLabel={listLabel}
    >
      {cardStates.map(state => (
        <MwBoardColumn key={state} value={state} aria-label={cardStateLabels[state]}>
          <MwBoardColumnHeader count={columns[state]?.length}>
            <MwTicketStatus status={cardStateStatus[state]} aria-hidden="true" />
            {cardStateLabels[state]}
          </MwBoardColumnHeader>
          <MwBoardList>
            {({ items }) =>
              items.length === 0 ? <MwBoardEmpty role="listitem">No cards</MwBoardEmpty> : items.map(face)
            }
          </MwBoardList>
        </MwBoardColumn>
      ))}
    </Board>
  )
}

const listLabel = (state: string) => (isCardState(state) ? cardStateLabels[state] : state)
