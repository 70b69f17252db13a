import type { ComponentProps } from 'react'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from '#design/board/board-card.tsx'
import { boardColumns } from '#modules/card/board-order.ts'
import { StateColumns } from '../rows/state-columns.tsx'
import { CardFacts, CardKeys } from './card-face.tsx'
import type { CardsViewProps } from './cards-list.tsx'

type CardsColumnsProps = CardsViewProps & {
  readonly canEdit: boolean
  readonly onMove: ComponentProps<typeof StateColumns>['onMove']
}

/** A column for each state. */
export function CardsColumns({ cards, surroundings, canEdit, onOpen, onMove }: CardsColumnsProps) {
  const byId = new Map(cards.map(card => [card.id, card]))
  const face = (id: string) => {
    const card = byId.get(id)
    return (
      card && (
        <MwBoardCard key={id} value={id} interactive render={<button type="button" />} onClick={() => onOpen(id)}>
          <MwBoardCardRow>
            <CardKeys card={card} />
          </MwBoardCardRow>
          <MwBoardCardTitle>{card.title}</MwBoardCardTitle>
          <MwBoardCardFooter>
            <CardFacts card={card} surroundings={surroundings} />
          </MwBoardCardFooter>
        </MwBoardCard>
      )
    )
  }
  return (
    <StateColumns
      columns={boardColumns(cards)}
      titleOf={id => byId.get(id)?.title}
      canMove={() => canEdit}
      onMove={onMove}
      face={face}
    />
  )
}
