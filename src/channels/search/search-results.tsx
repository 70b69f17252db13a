import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderActions, MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { Meta } from '#design/type/text.tsx'
import { MessageCard } from '../side-panels/message-card.tsx'
import type { CardRow, MessageRow, SearchResultsPage, ThreadRow } from './search-hits.ts'
import { CardHits, ThreadHits } from './search-rows.tsx'
import type { SearchKind } from './use-search-page.ts'

/** Nothing while it loads; `none` where the person can't search. */
type Found<Row> = SearchResultsPage<Row> | 'none' | undefined

type SearchResultsProps = {
  readonly results?: Found<MessageRow>
  readonly cardResults?: Found<CardRow>
  readonly threadResults?: Found<ThreadRow>
  readonly kind?: SearchKind
  /** Given where there is more than messages. */
  readonly onKindChange?: (kind: SearchKind) => void
  /** Words to mark. */
  readonly words: readonly string[]
  /** The hit that was opened last. */
  readonly picked?: string
  /** The search field, where the pane covers the one in the header. */
  readonly box?: ReactNode
  readonly failed: boolean
  readonly retrying: boolean
  readonly onRetry: () => void
  readonly onJump: (id: string) => void
  readonly onJumpCard: (card: CardRow) => void
  readonly onJumpThread: (thread: ThreadRow) => void
  /** While another page loads. Whoever leafs on finds the buttons in their place. */
  readonly turningTo?: { readonly page: number; readonly pages?: number }
  readonly onPage: (page: number) => void
  readonly onClose: () => void
}

const kinds: readonly (readonly [SearchKind, string])[] = [
  ['message', 'Messages'],
  ['card', 'Cards'],
  ['thread', 'Threads'],
]

/** What a search has found, beside the conversation. */
export function SearchResults(props: SearchResultsProps) {
  const { results, cardResults, threadResults, kind = 'message', onKindChange, box, failed, onClose } = props
  const found = { message: results, card: cardResults, thread: threadResults }[kind]
  const status = statusText(found, failed)
  const page = found === 'none' ? undefined : found
  const { page: number = 0, pages = 1 } = page ?? props.turningTo ?? {}
  const closeButton = (
    <IconButton
      icon={box ? 'back' : 'close'}
      tone="muted"
      size="icon"
      aria-label="Close search"
      title="Close search"
      onClick={onClose}
    />
  )
  return (
    <aside aria-label="Search results" {...stylex.props(styles.pane)}>
      <MwShellHeader placement="flow" data-slot="pane-header">
        <PanelHeader>
          {box ? (
            <>
              {closeButton}
              {box}
            </>
          ) : (
            <>
              <MwPanelHeaderTitle>{status}</MwPanelHeaderTitle>
              <MwPanelHeaderActions>{closeButton}</MwPanelHeaderActions>
            </>
          )}
        </PanelHeader>
      </MwShellHeader>
      {onKindChange && (
        <Tabs
          value={kind}
          onValueChange={value => {
            const [chosen] = kinds.find(([known]) => known === value) ?? []
            if (chosen) onKindChange(chosen)
          }}
          {...stylex.props(styles.kinds)}
        >
          <MwTabsList aria-label="Search category" size="small" fill followHover>
            {kinds.map(([value, label]) => (
              <MwTabsTab key={value} value={value}>
                {label}
              </MwTabsTab>
            ))}
          </MwTabsList>
        </Tabs>
      )}
      <div data-search-hits="" {...stylex.props(styles.body)}>
        {box && page?.total !== 0 && <Meta>{status}</Meta>}
        {failed && <LoadFailedInline what="search results" retrying={props.retrying} onRetry={props.onRetry} />}
        {!found && !failed && <Waiting />}
        {page?.total === 0 && <EmptyState icon="search" title="No results" description={advice[kind]} />}
        <Hits {...props} kind={kind} />
      </div>
      {pages > 1 && <Pager page={number} pages={pages} onPage={props.onPage} />}
    </aside>
  )
}

export function statusText(found: Found<unknown>, failed: boolean): string {
  if (failed) return 'Search unavailable'
  if (!found) return 'Searching…'
  if (found === 'none') return "Can't search here"
  return `${found.total} ${found.total === 1 ? 'result' : 'results'}`
}

function Hits(props: SearchResultsProps) {
  const { results, cardResults, threadResults, kind, words, picked, onJump, onJumpCard, onJumpThread } = props
  if (kind === 'card') return <CardHits cards={hitsOf(cardResults)} onOpen={onJumpCard} />
  if (kind === 'thread') return <ThreadHits threads={hitsOf(threadResults)} onOpen={onJumpThread} />
  return hitsOf(results).map(({ id, channel, ...message }, index) => (
    <MessageCard
      key={id}
      {...message}
      {...(channel && { channel })}
      index={index}
      words={words}
      current={id === picked}
      onClick={() => onJump(id)}
    />
  ))
}

const hitsOf = <Row,>(found: Found<Row>): readonly Row[] => (found && found !== 'none' ? found.hits : [])

const key = (name: string) => <KeyboardKey>{name}</KeyboardKey>
const advice = {
  message: (
    <>
      Try other words, or filters like {key('from:')} {key('in:')} {key('has:file')} {key('during:today')}.
    </>
  ),
  card: (
    <>
      Try an issue key like {key('PROJ-12')}, a title word, or {key('priority:high')}.
    </>
  ),
  thread: <>Try words from a thread’s title or {key('status:working')}.</>,
}

const Waiting = () => (
  <MwStack gap={3} aria-hidden="true">
    {[0, 1, 2].map(card => (
      <MwRow key={card} gap={3} align="start" wrap={false} {...stylex.props(styles.waiting)}>
        <Skeleton variant="avatar" size="medium" />
        <MwStack gap={2} grow>
          <Skeleton length="short" />
          <Skeleton length="long" />
          <Skeleton length="medium" />
        </MwStack>
      </MwRow>
    ))}
  </MwStack>
)

type PagerProps = { readonly page: number; readonly pages: number; readonly onPage: (page: number) => void }

const Pager = ({ page, pages, onPage }: PagerProps) => (
  <MwRow as="footer" justify="between" padding={2}>
    <IconButton
      icon="arrowLeft"
      size="icon"
      aria-label="Previous page"
      disabled={page === 0}
      onClick={() => onPage(page - 1)}
    />
    <Meta>
      Page {page + 1} of {pages}
    </Meta>
    <IconButton
      icon="arrowRight"
      size="icon"
      aria-label="Next page"
      disabled={page + 1 >= pages}
      onClick={() => onPage(page + 1)}
    />
  </MwRow>
)

const styles = stylex.create({
  pane: { display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0, minWidth: 0 },
  kinds: { flexShrink: 0, paddingBlockStart: spaceTokens.size3, paddingInline: spaceTokens.size3 },
  body: {
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size2,
    minHeight: 0,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size3,
  },
  waiting: { padding: spaceTokens.size3 },
})
