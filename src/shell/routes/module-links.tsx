import { useParams } from '@tanstack/react-router'
import { useEffect, type ReactNode } from 'react'
import { EmptyState } from '#design/states/empty-state.tsx'
import { channelRecords } from '#modules/channel/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { threadPath } from '#src/navigation/thread-paths.ts'
import { presenceRoomKey } from '#src/places/presence/presence-room-key.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { AppLoadingScreen } from '../frame/app-loading-screen.tsx'
import { PresenceArea } from '../sidebar/presence-area.tsx'
import { ProjectBoard } from './late-screens.ts'
import { GoHome } from './route-screens.tsx'

// Whole-window routes of links that name a thread or a project but not where it lies.

/** Opens a thread in its project's channel. */
export function ModuleThread() {
  const id = useParams({ from: '/modules/threads/$id' }).id
  const thread = useRecordsView(threadRecords, 'view', { id })
  const projectId = thread.data?.thread.projectId
  const channel = useRecordsView(channelRecords, 'get', projectId === undefined ? undefined : { id: projectId })
  const serverId = channel.data?.serverId
  if (projectId !== undefined && serverId !== undefined) {
    return <Redirect to={`/channels/${serverId}/${projectId}?${new URLSearchParams({ thread: id })}`} />
  }
  if (!thread.error && !channel.error) return <AppLoadingScreen />
  return <Unavailable what="Thread" />
}

export function DirectProject() {
  const id = useParams({ from: '/projects/$id' }).id
  const channel = useRecordsView(channelRecords, 'get', { id })
  const project = useRecordsView(projectRecords, 'get', { id })
  if (channel.data?.serverId) return <Redirect to={`/channels/${channel.data.serverId}/${id}`} />
  if ([channel, project].some(({ status }) => status === 'loading')) return <AppLoadingScreen />
  if (project.data) return <Redirect to={`/modules/projects/${id}/board`} />
  return <Unavailable what="Project" />
}

export function ModuleBoard() {
  const id = useParams({ from: '/modules/projects/$id/board' }).id
  const navigateTo = useNavigateTo()
  return (
    <PresenceArea room={presenceRoomKey({ project: id, page: 'tickets' })} userId={currentProfileId()}>
      <ProjectBoard
        projectId={id}
        people={NOBODY}
        bots={NOBODY}
        onOpenThread={threadId => navigateTo(threadPath(threadId))}
      />
    </PresenceArea>
  )
}

const NOBODY: readonly never[] = []

function Redirect({ to }: { readonly to: string }): ReactNode {
  const navigateTo = useNavigateTo()
  useEffect(() => navigateTo(to, { replace: true }), [navigateTo, to])
  return <AppLoadingScreen />
}

const Unavailable = ({ what }: { readonly what: 'Thread' | 'Project' }) => (
  <EmptyState
    icon="kanban"
    title={`${what} unavailable`}
    description={`This ${what.toLowerCase()} may have been deleted or you don’t have access to it.`}
    action={<GoHome />}
  />
)
