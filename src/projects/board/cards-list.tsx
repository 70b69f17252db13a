import type { KeyboardEvent } from 'react'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { boardColumns } from '#modules/card/board-order.ts'
import type { Card } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus } from '#modules/card/labels.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { CardSurroundings } from '../card/card-surroundings.ts'
import { CardFacts, CardKeys } from './card-face.tsx'

export type CardsViewProps = {
  readonly cards: readonly Card[]
  readonly surroundings: CardSurroundings
  readonly onOpen: (cardId: string) => void
  readonly onKey: (event: KeyboardEvent<HTMLElement>, cardId: string) => void
}

/** The columns of the board, one below the other. */
export function CardsList({ cards, surroundings, onOpen, onKey }: CardsViewProps) {
  if (cards.length === 0) return <MutedText>No cards</MutedText>
  const byId = new Map(cards.map(card => [card.id, card]))
  const sorted = Object.values(boardColumns(cards)).flatMap(ids => ids.flatMap(id => byId.get(id) ?? []))
  return (
    <MwItemGroup aria-label="Cards">
      {sorted.map(card => (
        <Item
          key={card.id}
          size="small"
          interactive
          render={<ButtonRoot />}
          style={{ textAlign: 'start' }}
          onClick={() => onOpen(card.id)}
          onKeyDown={event => onKey(event, card.id)}
        >
          <MwItemMedia>
            <MwTicketStatus status={cardStateStatus[card.state]} aria-label={cardStateLabels[card.state]} />
          </MwItemMedia>
          <MwItemContent>
            <MwItemTitle wrap>
              <MwRow as="span" gap={2}>
                <CardKeys card={card} />
                {card.title}
              </MwRow>
            </MwItemTitle>
            {card.intent && <MwItemDescription>{card.intent}</MwItemDescription>}
            <CardFacts card={card} surroundings={surroundings} />
          </MwItemContent>
        </Item>
      ))}
    </MwItemGroup>
  )
}
