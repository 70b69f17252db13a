import * as stylex from '@stylexjs/stylex'
import { type ReactNode, Suspense, useMemo, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwShellScrollPane } from '#design/frame/shell-scroll.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed, LoadFailedInline } from '#design/states/load-failed.tsx'
import { Shield } from '#design/states/shield.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText, Note } from '#design/type/text.tsx'
import { threadPaneWords } from '#src/conversation/session-pane/session-texts.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useGoneFrom } from '#src/lib/use-effects.ts'
import { CursorOverlay } from '#src/places/presence/cursor-overlay.tsx'
import { usePresenceRoom } from '#src/places/presence/use-presence-room.ts'
import { usePeopleAndBots } from '../data/use-people-and-bots.ts'
import type { ProjectData } from '../data/use-project-data.ts'
import { ProjectHeader } from '../layout/project-header.tsx'
import { type ProjectView, projectViewTable } from '../layout/project-views.ts'
import type { ThreadAction } from '../rows/thread-item.tsx'
import { type EngineThread, toWorkRows, type WorkRow } from '../rows/work-rows.ts'
import {
  ProjectBoardPane,
  ProjectOutputsPane,
  PullRequestsList,
  ScheduledTasksList,
  ThreadsList,
} from './late-views.ts'
import type { CardToStart } from '../workspace-actions/thread-menu.ts'
import { failedReads } from './failed-reads.ts'
import { OpenedChats } from './opened-chats.tsx'
import type { InfrastructurePane, MessageSource, ProjectPerson } from './project-workspace-props.ts'
import { rowKeeper } from './row-keeper.ts'
import type { ViewWays } from './use-workspace-views.ts'
import type { ViewsState } from './views-state.ts'
import type { useWorkspaceRecords } from './use-workspace-records.ts'
import { useViewContents } from './use-view-contents.ts'
import { workspaceViewRoom } from './workspace-view-room.ts'

type ProjectWorkspaceBodyProps = {
  readonly projectId: string
  readonly name: string
  readonly archived?: boolean
  readonly serverId?: string
  readonly viewerId?: string
  readonly canManageServer: boolean
  readonly people: readonly ProjectPerson[]
  readonly project: Pick<ProjectData, 'loaded' | 'error' | 'refetch'>
  readonly records: ReturnType<typeof useWorkspaceRecords>
  readonly threads: readonly EngineThread[]
  /** With those that aren't listed. */
  readonly openable: readonly EngineThread[]
  readonly views: ViewsState
  readonly ways: ViewWays
  readonly waiting: number
  readonly hidden: boolean
  readonly focused: boolean
  /** Only where both sides can show. */
  readonly onFocusedChange?: (focused: boolean) => void
  readonly onClose: () => void
  readonly onDiscuss: () => void
  readonly Infrastructure?: InfrastructurePane
  readonly sourcePlaceName?: (placeId: string) => string | undefined
  readonly onOpenSourceMessage?: (source: MessageSource) => void
  readonly threadActions?: (row: WorkRow) => readonly ThreadAction[]
  readonly onStartThread?: (card: CardToStart) => Promise<void>
}

const threadName = ({ id, title }: EngineThread) => [id, title] as const

/** The project's side: its views, and the threads that were opened. */
export function ProjectWorkspaceBody(props: ProjectWorkspaceBodyProps) {
  const { projectId, viewerId, project, records, threads, openable, views, ways, hidden, Infrastructure } = props
  const { loaded } = project
  const { view, chatId, added } = views
  const canEdit = loaded?.canEdit ?? false
  const [toolbar, setToolbar] = useState<HTMLElement | null>(null)
  const [initialCard] = useState(views.search.card)
  const [keepRows] = useState(() => rowKeeper<WorkRow>())
  const rows = useMemo(() => keepRows(toWorkRows(threads)), [keepRows, threads])

  const room = workspaceViewRoom({
    projectId,
    view,
    hidden,
    loaded: loaded ? 'ready' : loaded === null ? 'unavailable' : 'loading',
    chatId,
    threadIds: openable.map(({ id }) => id),
    infrastructure: Infrastructure !== undefined,
  })
  const { ref, feed } = usePresenceRoom(room, viewerId)
  const contents = useViewContents(projectId, records, loaded, Infrastructure !== undefined)
  const shows = (shown: ProjectView) => !hidden && view === shown
  /** An agent that only looks into another view leaves the address alone, and goes back to what the person has open. */
  const isLeftOpen = (left: ProjectView) => !hidden && view !== 'chat' && views.search.tab === left
  const openThread = (threadId: string) => void ways.openThread(threadId)
  const isThere = (threadId: string | undefined) => openable.some(({ id }) => id === threadId)
  const threadOpener = (threadId: string) => (isThere(threadId) ? () => openThread(threadId) : undefined)
  const isThreadGone = view === 'chat' && !isThere(chatId)
  const isKnown = !records.loadingThreads && !records.failures.includes('threads')
  useGoneFrom(`threads:${projectId}`, isKnown ? openable : undefined, threadName, (id, title) =>
    showLostDrafts(`“${title}” was deleted`, [id]),
  )
  const { whoIs } = usePeopleAndBots(props.people, loaded?.team ?? none)
  const isInList = view === 'overview' && records.failures.includes('threads')
  const failure = failedReads(records, isInList)

  return (
    <section
      ref={ref}
      aria-label="Project work"
      tabIndex={-1}
      hidden={hidden}
      inert={hidden}
      {...stylex.props(styles.body)}
    >
      {props.archived && (
        <div role="status" {...stylex.props(styles.line)}>
          <MutedText>This project is archived. Its work waits until somebody brings it back.</MutedText>
        </div>
      )}
      {failure && !isInList && (
        <div role="alert" {...stylex.props(styles.line)}>
          <LoadFailedInline {...failure} />
        </div>
      )}
      {(view !== 'chat' || isThreadGone) && (
        <ProjectHeader
          value={view === 'chat' ? 'overview' : view}
          onChange={ways.choose}
          contents={contents}
          added={added}
          onAdd={ways.addView}
          waiting={props.waiting}
          actions={setToolbar}
          focused={props.focused}
          onFocusedChange={props.onFocusedChange}
          onClose={props.onClose}
        />
      )}
      {Infrastructure && (
        <View view="infrastructure" shown={shows('infrastructure')} stays>
          <Infrastructure
            groupId={projectId}
            viewerId={viewerId}
            name={props.name}
            active={shows('infrastructure') && Boolean(loaded)}
            focused={props.focused}
            canRunWork={loaded?.canRunWork ?? false}
            paused={loaded?.paused ?? false}
            onDiscuss={props.onDiscuss}
          />
        </View>
      )}
      <OpenedChats
        projectId={projectId}
        projectName={props.name}
        serverId={props.serverId}
        viewerId={viewerId}
        canManageServer={props.canManageServer}
        canEdit={canEdit}
        chats={views.chats}
        threads={openable}
        shown={!hidden && view === 'chat' ? chatId : undefined}
        ways={ways}
      />
      {isThreadGone && (
        <div role="status">
          <EmptyState
            icon="checklist"
            title="This thread is no longer available."
            action={<Button onClick={() => ways.choose('overview')}>{threadPaneWords.back}</Button>}
          />
        </div>
      )}
      <View
        view="pullRequests"
        shown={shows('pullRequests') && Boolean(loaded)}
        stays={isLeftOpen('pullRequests')}
        scrolls
      >
        <PullRequestsList placeId={projectId} canEdit={canEdit} threadOpener={threadOpener} />
      </View>
      <View view="outputs" shown={shows('outputs') && Boolean(loaded)} stays={isLeftOpen('outputs')} scrolls>
        <ProjectOutputsPane
          projectId={projectId}
          canEdit={canEdit}
          viewerId={viewerId}
          viewerName={props.people.find(({ id }) => id === viewerId)?.name}
          whoIs={whoIs}
        />
      </View>
      <View view="scheduled" shown={shows('scheduled') && Boolean(loaded)} stays={isLeftOpen('scheduled')} scrolls>
        <ScheduledTasksList
          placeId={projectId}
          projectName={props.name}
          paused={loaded?.tasksPaused ?? false}
          canEdit={canEdit}
          whoIs={whoIs}
          threadOpener={threadOpener}
        />
      </View>
      <View view="tickets" shown={shows('tickets')} stays>
        <ProjectBoardPane
          projectId={projectId}
          people={props.people}
          bots={loaded?.team ?? none}
          canEdit={canEdit}
          defaultView="board"
          initialCardId={initialCard}
          openCardRequest={views.openCard}
          sourcePlaceName={props.sourcePlaceName}
          onOpenSourceMessage={props.onOpenSourceMessage}
          onOpenThread={openThread}
          onStartThread={props.onStartThread}
        />
      </View>
      <View view="overview" shown={shows('overview')} stays scrolls>
        <ProjectOverview project={project}>
          <ThreadsList
            threads={rows}
            loading={records.loadingThreads}
            paused={loaded?.paused}
            loadFailed={isInList ? failure : undefined}
            toolbar={shows('overview') ? toolbar : undefined}
            onOpenChat={ways.openChat}
            onOpenProjectChat={props.onDiscuss}
            threadActions={props.threadActions}
          />
        </ProjectOverview>
      </View>
      {feed && <CursorOverlay feed={feed} />}
    </section>
  )
}

const none: readonly never[] = []

// Every project begins with it, so its code comes while the project is read.
void ThreadsList.preload()

type ViewProps = {
  readonly view: ProjectView
  readonly shown: boolean
  /** Once shown it keeps its state while other views show. */
  readonly stays?: boolean
  readonly scrolls?: boolean
  readonly children: ReactNode
}

function View({ view, shown, stays = false, scrolls = false, children }: ViewProps) {
  const [wasShown, setWasShown] = useState(shown)
  const [tries, setTries] = useState(0)
  if (shown && !wasShown) setWasShown(true)
  if (!shown && !(stays && wasShown)) return null
  return (
    <div
      role="tabpanel"
      aria-label={projectViewTable.find(row => row.view === view)?.label}
      hidden={!shown}
      inert={!shown}
      {...stylex.props(styles.view)}
    >
      {/* One that fails leaves the others, the chat and what is typed there alone. */}
      <Shield revision={tries} fallback={<LoadFailed what="this view" onRetry={() => setTries(tries + 1)} />}>
        <Suspense fallback={<Status>Loading…</Status>}>
          {scrolls ? (
            <MwShellScrollPane>
              <div {...stylex.props(styles.content)}>{children}</div>
            </MwShellScrollPane>
          ) : (
            children
          )}
        </Suspense>
      </Shield>
    </div>
  )
}

/** The project's threads, once it is known that there is a project. */
function ProjectOverview({
  project,
  children,
}: Pick<ProjectWorkspaceBodyProps, 'project'> & Pick<ViewProps, 'children'>) {
  const { loaded, error, refetch } = project
  if (error) return <LoadFailed what="this project" onRetry={() => void refetch()} />
  if (loaded === undefined) return <Status>Loading project…</Status>
  if (loaded) return children
  return (
    <EmptyState
      icon="warning"
      title="Project unavailable"
      description="This project could not be found or is no longer available."
    />
  )
}

const Status = ({ children }: Pick<ViewProps, 'children'>) => (
  <Note role="status" {...stylex.props(styles.status)}>
    {children}
  </Note>
)

const styles = stylex.create({
  body: {
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    outline: 'none',
    position: 'relative',
  },
  view: {
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
  },
  content: { padding: spaceTokens.size4 },
  line: { paddingBlock: spaceTokens.size2, paddingInline: spaceTokens.size4 },
  status: { margin: 0, padding: spaceTokens.size4 },
})
