import * as stylex from '@stylexjs/stylex'
import { useMemo, useState } from 'react'
import type { CardSource } from '#src/conversation/card-from-message/card-from-message-dialog.tsx'
import { SessionAuthorContext } from '#src/conversation/session-pane/session-contexts.ts'
import { mirrorPauseKeys } from '#src/conversation/timeline/mirror-keys.ts'
import { IsPaneShownContext } from '#src/conversation/news/tell-news.ts'
import { ProjectPlaceContext } from '#src/conversation/timeline/project-place.ts'
import { threadBackEntries, timelineRowKeys } from '#src/conversation/timeline/timeline-entries.ts'
import type { TimelineEntry } from '#src/conversation/timeline/timeline-record.ts'
import { writesBelow } from '#src/host/arrival.ts'
import { useCoordinatorStepModel } from '#src/models/settings/use-step-model.ts'
import { useModelNames } from '#src/models/use-model-names.ts'
import { workerAuthor } from '#src/people/looks/worker-author.tsx'
import { MarkButton } from '#src/places/marks/mark-button.tsx'
import { CursorOverlay } from '#src/places/presence/cursor-overlay.tsx'
import { presenceRoomKey } from '#src/places/presence/presence-room-key.ts'
import { usePresenceRoom } from '#src/places/presence/use-presence-room.ts'
import { ProjectChatPane } from '../chat/project-chat-pane.tsx'
import type { ProjectData } from '../data/use-project-data.ts'
import { ProjectPanelToggle } from '../layout/project-panel-toggle.tsx'
import { WaitingOnYouPill } from '../layout/waiting-on-you-pill.tsx'
import { LinkedRepositoryButton } from '../repositories/linked-repository-button.tsx'
import type { SettingsTab } from '../settings/project-settings-sections.tsx'
import type { ProjectCode } from '../workspace-actions/use-project-code.ts'
import { ProjectTitle } from './project-title.tsx'
import type { ProjectWorkspaceProps } from './project-workspace-props.ts'
import { rowKeeper } from './row-keeper.ts'
import type { useWorkspaceRecords } from './use-workspace-records.ts'
import type { FocusMessage } from './views-state.ts'

type ProjectChatSideProps = Pick<
  ProjectWorkspaceProps,
  'groupId' | 'name' | 'viewerId' | 'mark' | 'onMark' | 'leading' | 'trailing'
> & {
  readonly project: ProjectData
  readonly records: ReturnType<typeof useWorkspaceRecords>
  readonly code: ProjectCode
  readonly hidden: boolean
  readonly waiting: number
  readonly focusMessage?: FocusMessage
  /** Shows and hides the project, where both sides can show. */
  readonly panel?: { readonly open: boolean; readonly onOpenChange: (open: boolean) => void }
  readonly onShowThreads: () => void
  readonly onSettings: (tab?: SettingsTab) => void
  /** Leads to the settings that say how the repository stands. */
  readonly openRepository: () => void
  readonly onCreateCard?: (source: CardSource) => void
}

/** The chat with the project's coordinator. */
export function ProjectChatSide(props: ProjectChatSideProps) {
  const { groupId, name, viewerId, project, records, code, hidden, waiting, panel } = props
  const { onSettings, openRepository, onCreateCard } = props
  const { loaded } = project
  const isJoined = !hidden && loaded !== null
  const room = usePresenceRoom(isJoined ? presenceRoomKey({ project: groupId, page: 'chat' }) : undefined, viewerId)

  const nameOf = useModelNames()
  const model = useCoordinatorStepModel(groupId)?.value
  const author = useMemo(() => workerAuthor(nameOf(model), 'coordinator'), [nameOf, model])
  const mirror = code.mirror.record
  const readOnly = loaded?.canEdit === false
  const place = useMemo(
    () => ({ id: groupId, name, openRepository, readOnly, mirrorStops: mirror && mirrorPauseKeys(mirror) }),
    [groupId, name, openRepository, readOnly, mirror],
  )
  const { asks, messages, firings, threads } = records
  const entries = useMemo(
    () => timelineRowKeys(asks, messages, [], firings, mirror ?? code.mirror.unlinked),
    [asks, messages, firings, mirror, code.mirror.unlinked],
  )
  const [keepBacks] = useState(() => rowKeeper<Pick<TimelineEntry, 'id' | 'at'>>())
  const backs = useMemo(() => keepBacks(threadBackEntries(threads)), [keepBacks, threads])
  const createCard = useMemo(
    () =>
      onCreateCard &&
      (({ id, text, authorName }: { id: string; text: string; authorName: string }) =>
        onCreateCard({
          messageId: id,
          placeId: `project:${groupId}`,
          text,
          authorName,
          placeLabel: `${name} chat`,
        })),
    [onCreateCard, groupId, name],
  )
  return (
    <section
      ref={room.ref}
      aria-label="Project chat"
      hidden={hidden}
      inert={hidden}
      {...writesBelow(groupId)}
      {...stylex.props(styles.side)}
    >
      <IsPaneShownContext value={!hidden}>
        <ProjectPlaceContext value={place}>
          <SessionAuthorContext value={author}>
            <ProjectChatPane
              projectId={groupId}
              viewerId={viewerId ?? ''}
              canWrite={viewerId === undefined ? false : loaded?.canEdit}
              leading={
                <>
                  {props.leading}
                  <MarkButton
                    compact
                    mark={props.mark}
                    fallback="kanban"
                    label="Change the project's icon and color"
                    onChange={readOnly ? undefined : props.onMark}
                  />
                  <ProjectTitle name={name} onSettings={loaded?.canEdit ? () => onSettings() : undefined} />
                </>
              }
              trailing={
                <>
                  <LinkedRepositoryButton linked={code.linked?.fullName} onSettings={() => onSettings('environment')} />
                  {props.trailing}
                  {panel && loaded && <ProjectPanelToggle {...panel} waiting={waiting} />}
                </>
              }
              aboveComposer={loaded && <WaitingOnYouPill waiting={waiting} onOpenThreads={props.onShowThreads} />}
              records={entries}
              backs={backs}
              outputs={records.outputs}
              onCreateCard={createCard}
              focusMessage={props.focusMessage}
            />
          </SessionAuthorContext>
        </ProjectPlaceContext>
      </IsPaneShownContext>
      {room.feed && <CursorOverlay feed={room.feed} />}
    </section>
  )
}

const styles = stylex.create({
  side: {
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    position: 'relative',
  },
})
