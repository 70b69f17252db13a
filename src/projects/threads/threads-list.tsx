import * as stylex from '@stylexjs/stylex'
import { memo, useState } from 'react'
import { createPortal } from 'react-dom'
import { SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText, Note } from '#design/type/text.tsx'
import { CollapsibleSection } from '../rows/collapsible-section.tsx'
import { SearchField } from '../rows/search-field.tsx'
import { ProjectThreadItem, type ThreadAction } from '../rows/thread-item.tsx'
import { type ChatTarget, workGroupOrder, type WorkRow } from '../rows/work-rows.ts'

type ThreadsListProps = {
  readonly threads: readonly WorkRow[]
  /** More may come. */
  readonly loading?: boolean
  /** The project's work is. */
  readonly paused?: boolean
  readonly onOpenChat: (chat: ChatTarget) => void
  readonly onOpenProjectChat: () => void
  readonly threadActions?: (row: WorkRow) => readonly ThreadAction[]
  /** Takes the search field; without it, the field stands above the list. */
  readonly toolbar?: HTMLElement | null
  readonly loadFailed?: { readonly what: string; readonly retrying?: boolean; readonly onRetry: () => void }
}

/** A project's threads, by what they need. */
export function ThreadsList(props: ThreadsListProps) {
  const { threads, paused = false, toolbar } = props
  const [search, setSearch] = useState('')
  const field = <SearchField label="Search threads" value={search} onChange={setSearch} />
  return (
    <MwStack as="section" aria-label="Project threads" data-project-threads="" tabIndex={-1} gap={4} className={list}>
      {paused && (
        <MwRow role="status" gap={2}>
          <MwIcon name="pause" size="small" />
          <MutedText>Project work is paused.</MutedText>
        </MwRow>
      )}
      {threads.length > 0 && (toolbar ? createPortal(field, toolbar) : <MwRow justify="end">{field}</MwRow>)}
      <ListBody {...props} search={search.trim()} />
    </MwStack>
  )
}

function ListBody(props: ThreadsListProps & { readonly search: string }) {
  const { threads, loading, loadFailed, search, threadActions, onOpenChat, onOpenProjectChat } = props
  if (loadFailed && threads.length === 0) return <LoadFailed {...loadFailed} />
  if (threads.length === 0 && loading) return <LoadingLine>Loading threads…</LoadingLine>
  if (threads.length === 0) return <NoThreads onOpenProjectChat={onOpenProjectChat} />

  const query = search.toLowerCase()
  const found = threads.filter(({ title, last = '' }) => [title, last].some(text => text.toLowerCase().includes(query)))
  if (found.length === 0) {
    return <Note role="status">No threads match “{search}”.</Note>
  }
  return workGroupOrder.map(group => {
    const rows = found.filter(({ state }) => state === group)
    if (rows.length === 0) return null
    return (
      <CollapsibleSection key={group} label={group} count={rows.length}>
        <ul aria-label={group} data-waits={group === 'Waiting on you' ? '' : undefined} {...stylex.props(styles.rows)}>
          {rows.map(row => (
            <Entry key={row.id} row={row} threadActions={threadActions} onOpenChat={onOpenChat} />
          ))}
        </ul>
      </CollapsibleSection>
    )
  })
}

type EntryProps = Pick<ThreadsListProps, 'threadActions' | 'onOpenChat'> & { readonly row: WorkRow }

/** With many threads at work, there is news all the time. Each draws only its own. */
const Entry = memo(function Entry({ row, threadActions, onOpenChat }: EntryProps) {
  return (
    <li>
      <ProjectThreadItem thread={row} actions={threadActions?.(row)} onOpen={() => onOpenChat(row.chat)} />
    </li>
  )
})

const NoThreads = ({ onOpenProjectChat }: Pick<ThreadsListProps, 'onOpenProjectChat'>) => (
  <EmptyState
    icon="checklist"
    title="No threads yet"
    description="Say what you want to build in the project chat. A thread starts for each piece of work, and the threads show up here."
    action={<SmallButton onClick={onOpenProjectChat}>Write in the project chat</SmallButton>}
  />
)

const styles = stylex.create({
  list: { outline: 'none' },
  rows: {
    display: 'grid',
    gap: spaceTokens.size0_5,
    gridTemplateColumns: 'minmax(0, 1fr)',
    listStyle: 'none',
    margin: 0,
    padding: 0,
  },
})

const { className: list } = stylex.props(styles.list)
