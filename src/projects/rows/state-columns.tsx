import type { ComponentProps, ReactNode } from 'react'
import { Board, MwBoardColumn, MwBoardColumnHeader, MwBoardEmpty, MwBoardList } from '#design/board/board.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { cardStates } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus, isCardState } from '#modules/card/labels.ts'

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
export const StateColumns = ({ columns, titleOf, canMove, onMove, face }: StateColumnsProps) => (
  <Board
    aria-label="Cards board"
    value={columns}
    order={cardStates}
    onValueChange={onMove}
    disabled={id => !canMove(id)}
    label={id => titleOf(id) ?? id}
    listLabel={state => (isCardState(state) ? cardStateLabels[state] : state)}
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
