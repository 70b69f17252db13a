import type { KeyboardEvent, MouseEvent } from 'react'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from '#design/board/board-card.tsx'
import { MwTicketKey } from '#design/ticket/ticket.tsx'
import { type Card, cardStates } from '#modules/card/data.ts'
import { isCardState } from '#modules/card/labels.ts'
import { formatShortDate } from '#src/lib/time/format-time.ts'
import { StateColumns } from '../rows/state-columns.tsx'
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
  const face = (id: string) => {
    const row = byId.get(id)
    if (!row) return null
    const { card, createdAt } = row
    const isSelected = selection.includes(id)
    return (
      <MwBoardCard
        key={id}
        value={id}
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
    <StateColumns
      columns={columns}
      titleOf={id => byId.get(id)?.card.title}
      canMove={id => byId.get(id)?.project.canEdit === true}
      onMove={(_, { key, to }) => isCardState(to) && onMove(key, to)}
      face={face}
    />
  )
}
