import { MwItemGroup } from '#design/items/item-list.tsx'
import {
  Item,
  ItemIcon,
  ItemText,
  MwItemContent,
  MwItemDescription,
  MwItemMedia,
  MwItemTitle,
} from '#design/items/item.tsx'
import {
  MwTicketPriority,
  MwTicketStatus,
  type TicketPriority,
  type TicketStatus,
} from '#design/ticket/ticket-marks.tsx'
import { MwTicketKey } from '#design/ticket/ticket.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { CardRow, ThreadRow } from './search-hits.ts'

const statuses: Readonly<Record<CardRow['state'], TicketStatus>> = {
  open: 'queued',
  inProgress: 'in-progress',
  blocked: 'blocked',
  done: 'done',
}
const priorities: readonly TicketPriority[] = ['low', 'medium', 'high', 'urgent']

type CardsProps = { readonly cards: readonly CardRow[]; readonly onOpen: (card: CardRow) => void }

export const CardHits = ({ cards, onOpen }: CardsProps) =>
  cards.length > 0 && (
    <MwItemGroup aria-label="Card search results">
      {cards.map(card => {
        const priority = priorities.find(known => known === card.priority)
        return (
          <Item key={card.id} size="small" interactive render={<ButtonRoot />} onClick={() => onOpen(card)}>
            <MwItemMedia>
              <MwTicketStatus status={statuses[card.state]} />
            </MwItemMedia>
            <MwItemContent>
              <MwItemTitle>
                <MwTicketKey>{card.key}</MwTicketKey>
                {priority && <MwTicketPriority priority={priority} />}
                {card.title}
              </MwItemTitle>
              {card.text && <MwItemDescription>{card.text}</MwItemDescription>}
              <MwItemDescription>{card.projectName}</MwItemDescription>
            </MwItemContent>
          </Item>
        )
      })}
    </MwItemGroup>
  )

type ThreadsProps = { readonly threads: readonly ThreadRow[]; readonly onOpen: (thread: ThreadRow) => void }

export const ThreadHits = ({ threads, onOpen }: ThreadsProps) =>
  threads.length > 0 && (
    <MwItemGroup aria-label="Thread search results">
      {threads.map(thread => (
        <Item key={thread.id} size="small" interactive render={<ButtonRoot />} onClick={() => onOpen(thread)}>
          <ItemIcon name="thread" />
          <ItemText title={thread.title}>{`${thread.projectName} · ${thread.state}`}</ItemText>
        </Item>
      ))}
    </MwItemGroup>
  )
