import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { onItemKey } from '#design/items/item-keys.ts'
import { MwRow } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwStatusText } from '#design/type/heading.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { isUnsent } from '#modules/card/unsent.ts'
import { useOpenedItem } from '#src/agent/following/opened-items.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { deletePlace, isDeletedHere, showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { lastStep } from '#src/lib/steps.ts'
import { useGone, useGoneFrom } from '#src/lib/use-effects.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { CardDetail } from '../card/card-detail.tsx'
import type { CardSurroundings } from '../card/card-surroundings.ts'
import { fieldOpener } from '../card/field-opener.ts'
import { SearchField } from '../rows/search-field.tsx'
import { ViewToggle } from '../rows/view-toggle.tsx'
import { CardsBoardView } from './cards-board-view.tsx'
import { CardsList } from './cards-list.tsx'
import { matchingCards } from './matching-cards.ts'
import { NewCardForm } from './new-card-form.tsx'
import { useProjectCards } from './use-project-cards.ts'

const views = [
  { value: 'list', label: 'List' },
  { value: 'board', label: 'Board' },
] as const

export type CardsBoardProps = {
  readonly projectId: string
  readonly canEdit?: boolean
  readonly defaultView?: 'list' | 'board'
  readonly initialCardId?: string
  /** Each new `n` opens the card again. */
  readonly openCardRequest?: { readonly id: string; readonly n: number }
}

const cardName = ({ id, title }: { readonly id: string; readonly title: string }) => [id, title] as const

/** The work of a project, as a list or in columns. */
export function CardsBoard(props: CardsBoardProps & { readonly surroundings: CardSurroundings }) {
  const { projectId, canEdit = true, defaultView = 'list', initialCardId, openCardRequest, surroundings } = props
  const { cards, madeFrom, status, retry, problem, add, move, remove, removeFailed } = useProjectCards(projectId)
  const [search, setSearch] = useState('')
  const [view, setView] = useState(defaultView)
  const [openedId, setOpenedId] = useOpenedItem(`cards:${projectId}`, openCardRequest?.id ?? initialCardId)
  const [seenRequest, setSeenRequest] = useState(openCardRequest?.n)
  if (openCardRequest && openCardRequest.n !== seenRequest) {
    setSeenRequest(openCardRequest.n)
    setOpenedId(openCardRequest.id)
  }

  const chosen = cards.find(({ id }) => id === openedId)
  const openedBy = useRef(lastStep())
  useEffect(() => void (openedBy.current = lastStep()), [openedId])
  // It opens once the backend has made it, under the id that it gets there, for whoever still waits.
  useGone(chosen && isUnsent(chosen) ? chosen : undefined, unsent => {
    if (unsent.id === openedId && lastStep() === openedBy.current) setOpenedId(madeFrom(unsent)?.id)
  })

  const opened = chosen && !isUnsent(chosen) ? chosen : undefined
  const placeOf = (id: string) => textIn(projectId, `card:${id}`)
  useGone(opened, ({ id, title }) => {
    // The user who closes or deletes the card needs no notice.
    if (id !== openedId || isDeletedHere(placeOf(id)) || status === 'loading') return
    setOpenedId(undefined)
    const news = `“${title}” was deleted`
    if (!showLostDrafts(news, [placeOf(id)])) defaultToaster(news)
  })
  const known = status === 'ready' ? cards : undefined
  useGoneFrom(`cards:${projectId}`, known, cardName, (id, title) =>
    showLostDrafts(`“${title}” was deleted`, [placeOf(id)]),
  )

  const { onKey } = useSteady({
    onKey(event: KeyboardEvent<HTMLElement>, id: string) {
      const open = () => setOpenedId(id)
      onItemKey(event, canEdit ? { a: fieldOpener('Owner', open), s: fieldOpener('Status', open) } : {})
    },
  })

  const isLoading = status === 'loading' && cards.length === 0
  if (status === 'error' && cards.length === 0) {
    return (
      <div {...stylex.props(styles.head)}>
        <FailureCallout title="Couldn’t load the board" onRetry={retry}>
          Your cards are safe. Try again in a moment.
        </FailureCallout>
      </div>
    )
  }
  const close = () => setOpenedId(undefined)
  /** Another one may be open by now. */
  const closeCard = (id: string) => setOpenedId(current => (current === id ? undefined : current))
  const removeOpened = async (id: string) => {
    if (await deletePlace(placeOf(id), () => remove(id))) closeCard(id)
  }
  const shown = { cards: matchingCards(cards, search), surroundings, onOpen: setOpenedId, onKey }
  return (
    <section aria-label="Board" aria-busy={isLoading} {...stylex.props(styles.board)}>
      <div {...stylex.props(styles.head)}>
        <MwRow gap={2}>
          <NewCardForm place={textIn(projectId, `new-card:${projectId}`)} canEdit={canEdit} onAdd={add} />
          <SearchField label="Search cards" value={search} onChange={setSearch} />
          <ViewToggle label="Card view" value={view} options={views} onChange={setView} />
        </MwRow>
        <FailureCallout title={problem?.title}>{problem?.detail}</FailureCallout>
      </div>
      {isLoading ? (
        <div {...stylex.props(styles.list)}>
          <MwStatusText>Loading the board</MwStatusText>
          <Skeleton variant="card" />
        </div>
      ) : view === 'board' ? (
        <div {...stylex.props(styles.columns)}>
          <CardsBoardView {...shown} canEdit={canEdit} onMove={move} />
        </div>
      ) : (
        <div {...stylex.props(styles.list)}>
          <CardsList {...shown} />
        </div>
      )}
      {opened && (
        <CardDetail
          card={opened}
          cards={cards}
          canEdit={canEdit}
          surroundings={leaving(surroundings, () => closeCard(opened.id))}
          onClose={close}
          onOpenCard={setOpenedId}
          onRemove={() => void removeOpened(opened.id)}
          removeFailed={removeFailed === opened.id}
        />
      )}
    </section>
  )
}

/** Closes the card when the person goes on to a thread. */
const leaving = (surroundings: CardSurroundings, close: () => void): CardSurroundings => {
  const { onOpenThread, onStartThread } = surroundings
  return {
    ...surroundings,
    ...(onOpenThread && {
      onOpenThread(threadId) {
        close()
        onOpenThread(threadId)
      },
    }),
    ...(onStartThread && {
      async onStartThread(card) {
        await onStartThread(card)
        close()
      },
    }),
  }
}

const styles = stylex.create({
  board: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
  head: {
    display: 'grid',
    flexShrink: 0,
    gap: spaceTokens.size3,
    paddingBlockStart: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
  },
  columns: { flexBasis: 0, flexGrow: 1, minHeight: 0, minWidth: 0 },
  list: {
    flexBasis: 0,
    flexGrow: 1,
    minHeight: 0,
    overflowY: 'auto',
    paddingBlock: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
  },
})
