import { useState } from 'react'
import { Avatar, MwAvatarFallback } from '../avatar/avatar.tsx'
import { Badge } from '../indicators/badge.tsx'
import { MwBoardCard, MwBoardCardFooter, MwBoardCardRow, MwBoardCardTitle } from './board-card.tsx'
import { Board, MwBoardColumn, MwBoardColumnHeader, MwBoardEmpty, MwBoardList } from './board.tsx'

const COLUMNS = { open: 'Open', doing: 'In progress', review: 'In review', done: 'Done' } as const
const TITLES: Readonly<Record<string, string>> = {
  width: 'Keep the width of the sidebar for each server',
  upload: 'Show how far an upload has come',
  drafts: 'Keep drafts when the window closes',
  names: 'Names that are long',
}
const START = { open: ['width', 'upload'], doing: ['drafts', 'names'], review: [], done: [] }

const content = (card: string) => (
  <>
    <MwBoardCardRow>
      <Badge size="small">Client</Badge>
    </MwBoardCardRow>
    <MwBoardCardTitle>{TITLES[card]}</MwBoardCardTitle>
    <MwBoardCardFooter>
      3 replies
      <Avatar size="extraSmall" tone="teal">
        <MwAvatarFallback>M</MwAvatarFallback>
      </Avatar>
    </MwBoardCardFooter>
  </>
)

type ColumnsProps = { readonly counts: Readonly<Record<string, readonly string[]>>; readonly interactive?: boolean }

const Columns = ({ counts, interactive = false }: ColumnsProps) =>
  Object.entries(COLUMNS).map(([column, name]) => (
    <MwBoardColumn key={column} value={column} aria-label={name}>
      <MwBoardColumnHeader count={counts[column]?.length}>{name}</MwBoardColumnHeader>
      <MwBoardList>
        {({ items }) =>
          items.length === 0 ? (
            <MwBoardEmpty role="listitem">No cards</MwBoardEmpty>
          ) : (
            items.map(card => (
              <MwBoardCard
                key={card}
                value={card}
                selected={card === 'names'}
                interactive={interactive}
                render={interactive ? <button type="button" /> : undefined}
              >
                {content(card)}
              </MwBoardCard>
            ))
          )
        }
      </MwBoardList>
    </MwBoardColumn>
  ))

function ProjectBoard() {
  const [value, setValue] = useState<Readonly<Record<string, readonly string[]>>>(START)
  return (
    <Board
      value={value}
      onValueChange={setValue}
      label={card => TITLES[card] ?? card}
      listLabel={column => (column in COLUMNS ? COLUMNS[column as keyof typeof COLUMNS] : column)}
      style={{ height: 420 }}
    >
      <Columns counts={value} interactive />
    </Board>
  )
}

export const examples = {
  'cards that open': ProjectBoard,
  'cards that only move': (
    <Board defaultValue={START} style={{ height: 360 }}>
      <Columns counts={START} />
    </Board>
  ),
  'too narrow for its columns': (
    <div style={{ width: 460 }}>
      <Board defaultValue={START} style={{ height: 360 }}>
        <Columns counts={START} />
      </Board>
    </div>
  ),
  'cards that stay': (
    <Board>
      <MwBoardColumn aria-label="Done">
        <MwBoardColumnHeader count={1}>Done</MwBoardColumnHeader>
        <MwBoardList>
          <MwBoardCard>{content('drafts')}</MwBoardCard>
        </MwBoardList>
      </MwBoardColumn>
      <MwBoardColumn narrow aria-label="More">
        <MwBoardColumnHeader>More</MwBoardColumnHeader>
      </MwBoardColumn>
    </Board>
  ),
}
