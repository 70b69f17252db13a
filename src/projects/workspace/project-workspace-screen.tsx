import * as stylex from '@stylexjs/stylex'
import { Suspense, use, useMemo } from 'react'
import { PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { useFollowedItem } from '#src/agent/following/opened-items.ts'
import { useMediaQuery } from '#src/backend/page-state.ts'
import { useCardFromMessage } from '#src/conversation/card-from-message/use-card-from-message.tsx'
import { parseSourcePlace } from '#modules/card/source-place.ts'
import { ThreadOpenerContext } from '#src/conversation/bot-reply/thread-opener-context.ts'
import { BotSilenceContext } from '#src/conversation/text/bot-silence-context.ts'
import { LinkRepositoryContext } from '#src/conversation/timeline-rows/link-repository-context.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { useMinuteClock } from '#src/lib/time/clock.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { WorkspacePanesContext } from '#src/navigation/workspace-panes.ts'
import { toLink } from '#src/places/projects/use-thread-rows.ts'
import { useProjectData } from '../data/use-project-data.ts'
import { narrowWorkspaceQuery, ProjectSplit } from '../layout/project-split.tsx'
import { workspacePaneWords } from '../rows/project-words.ts'
import { threadLinkClick } from '../set-aside/thread-link-click.ts'
import { waitingCount } from '../set-aside/waiting.ts'
import { useProjectCode } from '../workspace-actions/use-project-code.ts'
import { useWorkspaceSettings } from '../workspace-actions/use-workspace-settings.ts'
import { useWorkspaceThreadActions } from '../workspace-actions/use-workspace-thread-actions.tsx'
import { toEngineThreads } from './engine-threads.ts'
import { focusWaitingThread } from './focus-thread.ts'
import { ProjectSettings, RepositoryLinking } from './late-views.ts'
import { ProjectChatSide } from './project-chat-side.tsx'
import { ProjectWorkspaceBody } from './project-workspace-body.tsx'
import type { MessageSource, ProjectWorkspaceProps } from './project-workspace-props.ts'
import { threadOpener } from './thread-opener.ts'
import { useWorkspaceRecords } from './use-workspace-records.ts'
import { useWorkspaceViews } from './use-workspace-views.ts'

const nobody: readonly never[] = []

/** Holds all of a project. Its reads start together, and none waits for another. */
export function ProjectWorkspaceScreen(props: ProjectWorkspaceProps) {
  const { groupId, name, purpose = '', viewerId, canManageServer = false, humanAssignees = nobody } = props
  const project = useProjectData({
    groupId,
    serverId: props.serverId,
    viewerId,
    canManageServer,
    fallbackPurpose: purpose,
  })
  const { loaded } = project
  const serverId = loaded?.serverId ?? props.serverId
  const canEdit = loaded?.canEdit ?? false
  const canDirect = use(BotSilenceContext) === undefined && canEdit

  const records = useWorkspaceRecords(groupId)
  const minute = useMinuteClock()
  const threads = useMemo(() => {
    const people = new Map(humanAssignees.map(person => [person.id, person.name]))
    return toEngineThreads(
      records.threads.map(row => toLink(row, minute)),
      {
        projectId: groupId,
        cards: records.cards,
        pulls: records.pulls,
        asks: records.waitingAsks,
        viewerId,
        canEdit,
        nameOf: id => people.get(id),
      },
    )
  }, [
    records.threads,
    records.cards,
    records.pulls,
    records.waitingAsks,
    minute,
    groupId,
    viewerId,
    canEdit,
    humanAssignees,
  ])
  /** A side question opens as a thread, though it isn't listed as one. */
  const openable = useMemo(
    () => [...threads, ...records.sideQuestions.map(row => toLink(row, minute))],
    [threads, records.sideQuestions, minute],
  )
  const waiting = waitingCount(
    records.waitingAsks,
    records.threads.map(({ record }) => record),
    viewerId,
    minute,
  )

  const { state: views, ways } = useWorkspaceViews({ projectId: groupId, serverId, viewerId }, openable)
  const { projectPanelOpen, projectFocused } = use(WorkspacePanesContext)
  const isNarrow = useMediaQuery(narrowWorkspaceQuery)
  const isWorkShown = isNarrow ? views.pane === 'project' : projectPanelOpen
  const isChatShown = isNarrow ? views.pane === 'coordinator' : !(projectPanelOpen && projectFocused)

  const focusCoordinator = () => {
    ways.focusProject(false)
    ways.choosePane('coordinator')
    arriveAt(groupId)
  }

  const code = useProjectCode(groupId, serverId, canEdit)
  const settings = useWorkspaceSettings(serverId, viewerId)
  useFollowedItem(`settings:${groupId}`, settings.isOpen ? 'open' : undefined, wanted => {
    if (!wanted) settings.close()
    else if (canEdit) settings.openSettings()
  })
  const pickRepository = canEdit && settings.github ? settings.pickRepository : undefined
  const linkRepository = useMemo(
    () => pickRepository && (() => pickRepository(code.linked ? 'add' : 'link')),
    [pickRepository, code.linked],
  )

  const navigate = useNavigateTo()
  const actions = useWorkspaceThreadActions({
    projectId: groupId,
    threads,
    chatId: views.view === 'chat' ? views.chatId : undefined,
    openChat: ways.openChat,
    openStarted: ways.openStarted,
    showThreads: () => ways.choose('overview'),
    refetch: project.refetch,
  })
  const cards = useCardFromMessage({
    viewerId,
    currentProject: { id: groupId, name, canEdit, serverId },
    navigate,
    onOpenProjectCard: ways.openCard,
  })
  /** Cards are also made from messages of the project's own chat. */
  const isOwnChat = (placeId: string) => {
    const place = parseSourcePlace(placeId)
    return place?.kind === 'project' && place.id === groupId
  }
  const openSourceMessage = (source: MessageSource) => {
    if (isOwnChat(source.placeId)) ways.openMessage(source.messageId)
    else props.onOpenSourceMessage?.(source)
  }
  const openerOf = useMemo(() => threadOpener(threads, ways.openChat), [threads, ways])

  return (
    <LinkRepositoryContext value={linkRepository}>
      <ThreadOpenerContext value={openerOf}>
        <div
          onClickCapture={threadLinkClick({ openThread: ways.openThread, navigate })}
          {...stylex.props(styles.workspace)}
        >
          {isNarrow && (
            <MwShellHeader placement="flow" data-slot="pane-header">
              <PanelHeader>
                <Tabs
                  value={views.pane}
                  onValueChange={pane => ways.choosePane(pane === 'project' ? 'project' : 'coordinator')}
                >
                  <MwTabsList aria-label={workspacePaneWords.list}>
                    <MwTabsTab value="coordinator">{workspacePaneWords.chat}</MwTabsTab>
                    <MwTabsTab value="project">{workspacePaneWords.project}</MwTabsTab>
                  </MwTabsList>
                </Tabs>
              </PanelHeader>
            </MwShellHeader>
          )}
          <ProjectSplit
            {...props.split}
            open={isWorkShown}
            focused={projectFocused}
            chat={
              <ProjectChatSide
                {...props}
                project={project}
                records={records}
                hidden={!isChatShown}
                waiting={waiting}
                focusMessage={views.focusMessage}
                panel={isNarrow ? undefined : { open: projectPanelOpen, onOpenChange: ways.openPanel }}
                onShowThreads={() => {
                  ways.choose('overview')
                  focusWaitingThread()
                }}
                code={code}
                onSettings={settings.openSettings}
                openRepository={settings.openRepository}
                onCreateCard={cards.canCreateCard ? cards.openCreateCard : undefined}
              />
            }
            work={
              <ProjectWorkspaceBody
                projectId={groupId}
                name={name}
                archived={props.archived}
                serverId={serverId}
                viewerId={viewerId}
                canManageServer={canManageServer}
                people={humanAssignees}
                project={project}
                records={records}
                threads={threads}
                openable={openable}
                views={views}
                ways={ways}
                waiting={waiting}
                hidden={!isWorkShown}
                focused={projectFocused}
                onFocusedChange={isNarrow ? undefined : ways.focusProject}
                onClose={() => {
                  ways.focusProject(false)
                  if (isNarrow) ways.choosePane('coordinator')
                  else ways.openPanel(false)
                }}
                onDiscuss={focusCoordinator}
                Infrastructure={props.Infrastructure}
                sourcePlaceName={placeId => (isOwnChat(placeId) ? name : props.sourcePlaceName?.(placeId))}
                onOpenSourceMessage={openSourceMessage}
                threadActions={canDirect ? actions.actionsOf : undefined}
                onStartThread={canDirect ? card => actions.startForCard(card) : undefined}
              />
            }
          />
        </div>
        {actions.dialog}
        {cards.dialog}
        <Suspense>
          {loaded && settings.opened && (
            <ProjectSettings
              key={settings.opened.n}
              {...props}
              project={project}
              loaded={loaded}
              code={code}
              threads={openable}
              openThread={id => {
                settings.close()
                ways.openThread(id)
              }}
              open={settings.isOpen}
              onOpenChange={open => !open && settings.close()}
              tab={settings.opened.tab}
              onPickRepository={pickRepository}
            />
          )}
        </Suspense>
        <Suspense>
          {settings.picker && settings.github && canEdit && (
            <RepositoryLinking
              code={code}
              serverId={serverId}
              github={settings.github}
              mode={settings.picker}
              onClose={settings.closePicker}
            />
          )}
        </Suspense>
      </ThreadOpenerContext>
    </LinkRepositoryContext>
  )
}

const styles = stylex.create({
  workspace: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
})
