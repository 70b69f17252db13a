import type { ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { threadPlaceId } from '#modules/project/place.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { writesBelow } from '#src/host/arrival.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useGone } from '#src/lib/use-effects.ts'
import { forksOf } from '#src/places/projects/side-questions.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { ThreadPullRequests } from '../pull-requests/thread-pull-requests.tsx'
import { ThreadConnectorsContext } from '../thread-timeline/thread-connectors.ts'
import { ThreadModelPicker } from '../threads/thread-model-picker.tsx'
import { StartedThreads } from './started-threads.tsx'
import { ThreadChat } from './thread-chat.tsx'
import { ThreadEnd } from './thread-end.tsx'
import { ThreadHeader } from './thread-header.tsx'
import { ThreadAbilitiesFailed, ThreadCannotOpen, ThreadLoadFailed, ThreadLoadingCard } from './thread-not-shown.tsx'
import { ThreadOrigin } from './thread-origin.tsx'
import { type ReadyThread, useOpenedThread } from './use-opened-thread.ts'
import { useThreadPaneActions } from './use-thread-pane-actions.ts'

type OpenedThreadPaneProps = {
  readonly threadId: string
  readonly projectId: string
  readonly projectName: string
  readonly viewerId?: string
  readonly serverId?: string
  readonly canManageServer: boolean
  readonly canEdit: boolean
  /** Leads back to the project's threads. */
  readonly onHome: () => void
  readonly onOpenThread: (threadId: string) => void
  /** Stands under the header. */
  readonly banner?: ReactNode
}

/** A thread with its session, its records and its actions. */
export function OpenedThreadPane(props: OpenedThreadPaneProps) {
  const { threadId, projectName, serverId, canManageServer, onHome } = props
  const opened = useOpenedThread(threadId)
  useGone(opened.status === 'ready' ? opened.thread : undefined, ({ id, title }) => {
    if (opened.status === 'cannot-open') showLostDrafts(`“${title}” is no longer available`, [id])
  })
  switch (opened.status) {
    case 'loading':
      return <ThreadLoadingCard />
    case 'failed':
      return <ThreadLoadFailed retry={opened.retry} />
    case 'cannot-open':
      return <ThreadCannotOpen projectName={opened.known ? projectName : undefined} onHome={onHome} />
    case 'ready':
      return (
        <ThreadConnectorsContext value={serverId === undefined ? undefined : { serverId, canManageServer }}>
          <ProjectThreadPane {...props} opened={opened} />
        </ThreadConnectorsContext>
      )
  }
}

function ProjectThreadPane(props: OpenedThreadPaneProps & { readonly opened: ReadyThread }) {
  const { opened, projectName, viewerId, canEdit, onHome, onOpenThread, banner } = props
  const { thread, can, asked, brief } = opened
  const { id, projectId, state, cameFrom } = thread
  const actions = useThreadPaneActions(thread, onOpenThread)
  const { collections } = useRecords(threadRecords)
  const started = forksOf(useRows(collections.Thread, { projectId }).data, id)
  const mayStart = asked === 'known' && can.length > 0
  const mayStop = state === 'working' && can.includes('stop')
  return (
    <MwStack as="section" aria-label={`Thread ${thread.title}`} grow gap={3} {...writesBelow(id)}>
      <ThreadHeader
        opened={opened}
        actions={actions}
        canFork={mayStart}
        extra={<ThreadModelPicker placeId={threadPlaceId(projectId, id)} canEdit={canEdit} />}
        onBack={onHome}
      />
      {banner}
      <ThreadPullRequests threadId={id} placeId={projectId} canEdit={canEdit} />
      {asked === 'failed' && <ThreadAbilitiesFailed retry={opened.retry} />}
      <FailureCallout title={actions.problem?.title}>{actions.problem?.detail}</FailureCallout>
      <ThreadChat
        projectId={projectId}
        threadId={id}
        viewerId={viewerId}
        canWrite={asked !== 'known' || can.length > 0}
        empty={!cameFrom && started.length === 0}
        brief={<ThreadOrigin thread={thread} brief={brief} projectName={projectName} />}
        side={
          <>
            <StartedThreads threads={started} viewerId={viewerId} canEdit={mayStart} />
            <ThreadEnd thread={thread} projectName={projectName} />
          </>
        }
        onSide={mayStart ? actions.side : undefined}
        onFork={mayStart ? actions.fork : undefined}
        onStop={mayStop ? () => void actions.move('stop') : undefined}
      />
    </MwStack>
  )
}
