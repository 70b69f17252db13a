import type { ComponentProps } from 'react'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from '#design/board/board-card.tsx'
import { Board, MwBoardColumn, MwBoardColumnHeader, MwBoardEmpty, MwBoardList } from '#design/board/board.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { boardColumns } from '#modules/card/board-order.ts'
import { type Card, cardStates } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus, isCardState } from '#modules/card/labels.ts'
import { CardFacts, CardKeys } from './card-face.tsx'
import type { CardsViewProps } from './cards-list.tsx'

type CardsColumnsProps = CardsViewProps & {
  readonly canEdit: boolean
  readonly onMove: NonNullable<ComponentProps<typeof Board>['onValueChange']>
}

/** A column for each state. */
export function CardsColumns({ cards, surroundings, canEdit, onOpen, onMove }: CardsColumnsProps) {
  const columns = boardColumns(cards)
  const byId = new Map(cards.map(card => [card.id, card]))
  const face = (card: Card) => (
    <MwBoardCard
      key={card.id}
      value={card.id}
      interactive
      render={<button type="button" />}
      onClick={() => onOpen(card.id)}
    >
      <MwBoardCardRow>
        <CardKeys card={card} />
      </MwBoardCardRow>
      <MwBoardCardTitle>{card.title}</MwBoardCardTitle>
      <MwBoardCardFooter>
        <CardFacts card={card} surroundings={surroundings} />
      </MwBoardCardFooter>
    </MwBoardCard>
  )
  return (
    <Board
      aria-label="Cards board"
      value={columns}
      order={cardStates}
      onValueChange={onMove}
      disabled={canEdit ? undefined : () => true}
      label={id => byId.get(id)?.title ?? id}
      listLabel={state => (isCardState(state) ? cardStateLabels[state] : state)}
    >
      {cardStates.map(state => (
        <MwBoardColumn key={state} value={state} aria-label={cardStateLabels[state]}>
          <MwBoardColumnHeader count={columns[state].length}>
            <MwTicketStatus status={cardStateStatus[state]} aria-hidden="true" />
            {cardStateLabels[state]}
          </MwBoardColumnHeader>
          <MwBoardList>
            {({ items }) =>
              items.length === 0 ? (
                <MwBoardEmpty role="listitem">No cards</MwBoardEmpty>
              ) : (
                items.flatMap(id => byId.get(id) ?? []).map(face)
              )
            }
          </MwBoardList>
        </MwBoardColumn>
      ))}
    </Board>
  )
}
