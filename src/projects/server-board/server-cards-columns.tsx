import { type KeyboardEvent, memo, type MouseEvent, useMemo } from 'react'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from '#design/board/board-card.tsx'
import { onItemKey } from '#design/items/item-keys.ts'
import { MwTicketKey } from '#design/ticket/ticket.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { type Card, cardStates } from '#modules/card/data.ts'
import { isCardState } from '#modules/card/labels.ts'
import { formatShortDate } from '#src/lib/time/format-time.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { deepEqual } from '#src/lib/deep-equal.ts'
import { fieldOpener } from '../card/field-opener.ts'
import { StateColumns } from '../rows/state-columns.tsx'
import { ServerCardMeta } from './server-card-face.tsx'
import { isAtWork, type ServerCardRow } from './server-card-rows.ts'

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
  const canEdit = (id: string) => byId.get(id)?.project.canEdit === true
  /** Also those between it and the last selected one, if that stands in the same column. */
  const selectTo = (id: string) => {
    const column = Object.values(columns).find(ids => ids.includes(id)) ?? []
    const isEnd = (other: string) => other === id || other === selection.at(-1)
    const range = column.slice(column.findIndex(isEnd), column.findLastIndex(isEnd) + 1)
    onSelection([...new Set([...selection, ...range.filter(canEdit)])])
  }
  const handlers = useSteady({
    onPress(event: MouseEvent, id: string) {
      const isSelecting = event.shiftKey || event.metaKey || event.ctrlKey
      if (isSelecting && canEdit(id)) toggle(id)
      else onOpen(id)
    },
    onPressKey(event: KeyboardEvent<HTMLElement>, id: string) {
      const own = canEdit(id) && {
        x: () => toggle(id),
        'shift+x': () => selectTo(id),
        s: fieldOpener('Status', () => onOpen(id)),
      }
      onItemKey(event, { ...own, escape: selection.length > 0 && (() => onSelection([])) })
    },
  })
  // The board draws all cards again when it gets another function.
  const movable = rows.flatMap(({ card, project }) => (project.canEdit ? card.id : [])).join(' ')
  const canMove = useMemo(() => {
    const ids = new Set(movable.split(' '))
    return (id: string) => ids.has(id)
  }, [movable])
  const face = (id: string) => {
    const row = byId.get(id)
    const isSelected = selection.includes(id)
    return row && <CardOnBoard key={id} row={row} showsProject={showsProject} isSelected={isSelected} {...handlers} />
  }
  return (
    <StateColumns
      columns={columns}
      titleOf={id => byId.get(id)?.card.title}
      canMove={canMove}
      onMove={(_, { key, to }) => isCardState(to) && onMove(key, to)}
      face={face}
    />
  )
}

type CardOnBoardProps = Pick<ServerCardsViewProps, 'showsProject'> & {
  readonly row: ServerCardRow
  readonly isSelected: boolean
  readonly onPress: (event: MouseEvent, cardId: string) => void
  readonly onPressKey: (event: KeyboardEvent<HTMLElement>, cardId: string) => void
}

/** Any news of a server's projects makes all rows anew. Each card draws only its own. */
const CardOnBoard = memo(
  function CardOnBoard({ row, showsProject, isSelected, onPress, onPressKey }: CardOnBoardProps) {
    const { id, key, title } = row.card
    return (
      <MwBoardCard
        value={id}
        interactive
        selected={isSelected}
        render={<ButtonRoot />}
        aria-label={`${openLabel(row)}${isSelected ? ', selected' : ''}`}
        aria-keyshortcuts="X"
        onClick={event => onPress(event, id)}
        onKeyDown={event => onPressKey(event, id)}
      >
        <MwBoardCardRow>
          <MwTicketKey>{key}</MwTicketKey>
        </MwBoardCardRow>
        <MwBoardCardTitle>{title}</MwBoardCardTitle>
        <ServerCardMeta row={row} showsProject={showsProject} />
        <MwBoardCardFooter>Created {formatShortDate(row.createdAt)}</MwBoardCardFooter>
      </MwBoardCard>
    )
  },
  ({ row: before, ...rest }, { row: next, ...nextRest }) =>
    before.card === next.card &&
    before.project.name === next.project.name &&
    isAtWork(before) === isAtWork(next) &&
    deepEqual(rest, nextRest),
)
