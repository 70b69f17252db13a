import { type ComponentProps, memo, useCallback } from 'react'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from '#design/board/board-card.tsx'
import { boardColumns } from '#modules/card/board-order.ts'
import type { Card } from '#modules/card/data.ts'
import { isUnsent } from '#modules/card/unsent.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { deepEqual } from '#src/lib/deep-equal.ts'
import { cardOwnerLook } from '../card/card-surroundings.ts'
import { StateColumns } from '../rows/state-columns.tsx'
import { CardFacts, CardKeys } from './card-face.tsx'
import type { CardsViewProps } from './cards-list.tsx'

type CardsBoardViewProps = CardsViewProps & {
  readonly canEdit: boolean
  readonly onMove: ComponentProps<typeof StateColumns>['onMove']
}

/** A column for each state. */
export function CardsBoardView({ cards, surroundings, canEdit, onOpen, onKey, onMove }: CardsBoardViewProps) {
  const byId = new Map(cards.map(card => [card.id, card]))
  const face = (id: string) => {
    const card = byId.get(id)
    return card && <CardOnBoard key={id} card={card} surroundings={surroundings} onOpen={onOpen} onKey={onKey} />
  }
  // A board with other options draws all of its cards again.
  const unsent = cards
    .filter(isUnsent)
    .map(({ id }) => id)
    .join()
  const canMove = useCallback((id: string) => canEdit && !unsent.includes(id), [canEdit, unsent])
  return (
    <StateColumns
      columns={boardColumns(cards)}
      titleOf={id => byId.get(id)?.title}
      canMove={canMove}
      onMove={onMove}
      face={face}
    />
  )
}

type CardOnBoardProps = Pick<CardsViewProps, 'surroundings' | 'onOpen' | 'onKey'> & { readonly card: Card }

/** With hundreds of cards and threads at work there is news all the time. Each card draws only its own. */
const CardOnBoard = memo(
  function CardOnBoard({ card, surroundings, onOpen, onKey }: CardOnBoardProps) {
    const { id, title } = card
    return (
      <MwBoardCard
        value={id}
        interactive
        render={<ButtonRoot />}
        onClick={() => onOpen(id)}
        onKeyDown={event => onKey(event, id)}
      >
        <MwBoardCardRow>
          <CardKeys card={card} />
        </MwBoardCardRow>
        <MwBoardCardTitle>{title}</MwBoardCardTitle>
        <MwBoardCardFooter>
          <CardFacts card={card} surroundings={surroundings} />
        </MwBoardCardFooter>
      </MwBoardCard>
    )
  },
  (before, next) =>
    before.card === next.card &&
    before.onOpen === next.onOpen &&
    before.onKey === next.onKey &&
    deepEqual(namesOn(before), namesOn(next)),
)

/** What a card shows of others. */
const namesOn = ({ card, surroundings }: CardOnBoardProps) => ({
  owner: cardOwnerLook(card, surroundings),
  threads: card.threadIds.map(id => surroundings.threadTitle(id)),
})
