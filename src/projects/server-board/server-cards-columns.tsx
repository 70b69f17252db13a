import type { KeyboardEvent, MouseEvent } from 'react'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from '#design/board/board-card.tsx'
import { Board, MwBoardColumn, MwBoardColumnHeader, MwBoardEmpty, MwBoardList } from '#design/board/board.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MwTicketKey } from '#design/ticket/ticket.tsx'
import { type Card, cardStates } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus, isCardState } from '#modules/card/labels.ts'
import { formatShortDate } from '#src/lib/time/format-time.ts'
import { ServerCardMeta } from './server-card-face.tsx'
import type { ServerCardRow } from './server-card-rows.ts'

export type ServerCardsViewProps = {
  readonly rows: readonly ServerCardRow[]
  readonly showsProject: boolean
  readonly onOpen: (cardId: string) => void
}

type ColumnsProps = ServerCardsViewProps & {
  readonly selection: readonly string[]
  readonly onSelection: (cardIds: readonly string[]) => void
  readonly onMove: (cardId: string, to: Card['state']) => void
}

export const openLabel = ({ card: { key, title } }: ServerCardRow): string => `Open card ${key}: ${title}`

/** Cards of several projects. They stand by their age: each project has an order of its own. */
export function ServerCardsColumns(props: ColumnsProps) {
  const { rows, showsProject, selection, onOpen, onSelection, onMove } = props
  const byId = new Map(rows.map(row => [row.card.id, row]))
  const idsIn = (state: Card['state']) => rows.flatMap(({ card }) => (card.state === state ? card.id : []))
  const columns = Object.fromEntries(cardStates.map(state => [state, idsIn(state)]))

  const toggle = (id: string) =>
    onSelection(selection.includes(id) ? selection.filter(other => other !== id) : [...selection, id])
  const press = (event: MouseEvent, { card, project }: ServerCardRow) => {
    const isSelecting = event.shiftKey || event.metaKey || event.ctrlKey
    if (isSelecting && project.canEdit) toggle(card.id)
    else onOpen(card.id)
  }
  const pressKey = (event: KeyboardEvent, { card, project }: ServerCardRow) => {
    const { key, metaKey, ctrlKey, altKey, defaultPrevented } = event
    if (defaultPrevented || metaKey || ctrlKey || altKey) return
    if (key.toLowerCase() === 'x' && project.canEdit) toggle(card.id)
    else if (key === 'Escape' && selection.length > 0) onSelection([])
    else return
    event.preventDefault()
  }
  const face = (row: ServerCardRow) => {
    const { card, createdAt } = row
    const isSelected = selection.includes(card.id)
    return (
      <MwBoardCard
        key={card.id}
        value={card.id}
        interactive
        selected={isSelected}
        render={<button type="button" />}
        aria-label={`${openLabel(row)}${isSelected ? ', selected' : ''}`}
        aria-keyshortcuts="X"
        onClick={event => press(event, row)}
        onKeyDown={event => pressKey(event, row)}
      >
        <MwBoardCardRow>
          <MwTicketKey>{card.key}</MwTicketKey>
        </MwBoardCardRow>
        <MwBoardCardTitle>{card.title}</MwBoardCardTitle>
        <ServerCardMeta row={row} showsProject={showsProject} />
        <MwBoardCardFooter>Created {formatShortDate(createdAt)}</MwBoardCardFooter>
      </MwBoardCard>
    )
  }
  return (
    <Board
      aria-label="Cards board"
      value={columns}
      order={cardStates}
      onValueChange={(_, { key, to }) => isCardState(to) && onMove(key, to)}
      disabled={id => !byId.get(id)?.project.canEdit}
      label={id => byId.get(id)?.card.title ?? id}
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
