import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwSelectContent, MwSelectItem, MwSelectSeparator, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText } from '#design/type/text.tsx'
import { useOpenedItem } from '#src/agent/following/opened-items.ts'
import { SearchField } from '../rows/search-field.tsx'
import { ViewToggle } from '../rows/view-toggle.tsx'
import { NewServerCardDialog, type NewServerCardDialogProps } from './new-server-card-dialog.tsx'
import { ServerCardDetail, type ServerCardWays } from './server-card-detail.tsx'
import { ALL_PROJECTS, type CardsProject, keptRows, serverCardRows } from './server-card-rows.ts'
import { ServerCardsColumns } from './server-cards-columns.tsx'
import { ServerCardsList } from './server-cards-list.tsx'
import { type MoveCard, useCardMoves } from './use-card-moves.ts'

const views = [
  { value: 'list', label: 'List view', icon: 'list' },
  { value: 'board', label: 'Board view', icon: 'kanban' },
] as const

/** Open in place of a card while one is made. */
const NEW_CARD = 'new'

type ServerCardsBoardProps = {
  readonly projects: readonly CardsProject[]
  readonly ways: ServerCardWays
  readonly onMoveCard: MoveCard
  readonly onNewCard: NewServerCardDialogProps['onNewCard']
}

/** The cards of all projects of a server. */
export function ServerCardsBoard({ projects: given, ways, onMoveCard, onNewCard }: ServerCardsBoardProps) {
  const [wanted, setWanted] = useState(ALL_PROJECTS)
  const [view, setView] = useState<'list' | 'board'>('board')
  const [search, setSearch] = useState('')
  const [openedId, setOpenedId] = useOpenedItem('cards')
  const [selection, setSelection] = useState<readonly string[]>([])
  const { rows, problem, move } = useCardMoves(serverCardRows(given), onMoveCard)

  const projects = [...given].sort((a, b) => a.name.localeCompare(b.name))
  const editable = projects.filter(({ canEdit }) => canEdit)
  const projectId = projects.some(({ id }) => id === wanted) ? wanted : ALL_PROJECTS
  const kept = keptRows(rows, projectId, search)
  const opened = rows.find(({ card }) => card.id === openedId)
  const moveWithSelection = (cardId: string, to: Parameters<typeof move>[1]) => {
    const selected = kept.flatMap(({ card }) => (selection.includes(card.id) ? card.id : []))
    for (const id of selected.includes(cardId) ? selected : [cardId]) void move(id, to)
  }
  const shown = { rows: kept, showsProject: projectId === ALL_PROJECTS, onOpen: setOpenedId }
  const startMaking = () => setOpenedId(NEW_CARD)
  const close = () => setOpenedId(undefined)
  return (
    <>
      <MwRow gap={2} paddingInline={4} paddingBlock={2} wrap={false}>
        <SearchField label="Search cards" value={search} onChange={setSearch} />
        <div {...stylex.props(styles.filter)}>
          <Select value={projectId} onValueChange={value => value && setWanted(value)}>
            <MwSelectTrigger aria-label="Project" />
            <MwSelectContent>
              <MwSelectItem value={ALL_PROJECTS}>All cards</MwSelectItem>
              {projects.length > 0 && <MwSelectSeparator />}
              {projects.map(({ id, name }) => (
                <MwSelectItem key={id} value={id}>
                  {name}
                </MwSelectItem>
              ))}
            </MwSelectContent>
          </Select>
        </div>
        <div {...stylex.props(styles.toggle)}>
          <ViewToggle label="Card views" value={view} options={views} onChange={setView} />
        </div>
        {editable.length > 0 && (
          <IconButton icon="plus" size="icon" aria-label="New card" title="New card" onClick={startMaking} />
        )}
      </MwRow>
      {kept.length === 0 ? (
        <NoCards hasCards={rows.length > 0} search={search}>
          {editable.length > 0 && (
            <SmallButton aria-label="Make the first card" onClick={startMaking}>
              New card
            </SmallButton>
          )}
        </NoCards>
      ) : view === 'list' ? (
        <div {...stylex.props(styles.list)}>
          <ServerCardsList {...shown} />
        </div>
      ) : (
        <section aria-label="Card board" tabIndex={-1} {...stylex.props(styles.board)}>
          <div {...stylex.props(styles.notes)}>
            <FailureCallout>{problem}</FailureCallout>
            {selection.length > 0 && (
              <MwRow role="status" gap={2}>
                <MutedText>
                  {selection.length === 1 ? '1 card selected.' : `${selection.length} cards selected.`} Move one and the
                  rest go with it.
                </MutedText>
                <QuietButton onClick={() => setSelection([])}>Clear</QuietButton>
              </MwRow>
            )}
          </div>
          <div {...stylex.props(styles.columns)}>
            <ServerCardsColumns
              {...shown}
              selection={selection}
              onSelection={setSelection}
              onMove={moveWithSelection}
            />
          </div>
        </section>
      )}
      {opened && (
        <ServerCardDetail row={opened} ways={ways} onMove={to => void move(opened.card.id, to)} onClose={close} />
      )}
      {openedId === NEW_CARD && editable.length > 0 && (
        <NewServerCardDialog projects={editable} initialProjectId={projectId} onNewCard={onNewCard} onClose={close} />
      )}
    </>
  )
}

type NoCardsProps = { readonly hasCards: boolean; readonly search: string; readonly children: ReactNode }

function NoCards({ hasCards, search, children }: NoCardsProps) {
  if (!hasCards) {
    return (
      <EmptyState
        icon="kanban"
        title="No cards yet"
        description="A card is a piece of work in a project. Threads claim cards and update them as work moves forward."
        action={children}
      />
    )
  }
  const query = search.trim()
  return (
    <MwRow role="status" paddingInline={4} paddingBlock={4}>
      <MutedText>{query ? `No cards match “${query}”.` : 'This project has no cards yet.'}</MutedText>
    </MwRow>
  )
}

const styles = stylex.create({
  filter: { minWidth: 0, width: '12rem' },
  toggle: { flexShrink: 0 },
  board: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0, outline: 'none' },
  notes: { display: 'grid', flexShrink: 0, gap: spaceTokens.size2, paddingInline: spaceTokens.size4 },
  columns: { flexBasis: 0, flexGrow: 1, minHeight: 0, minWidth: 0 },
  list: { flexBasis: 0, flexGrow: 1, minHeight: 0, overflowY: 'auto', padding: spaceTokens.size4 },
})
