import { useMemo } from 'react'
import { fileRecords } from '#modules/file/records.ts'
import { useProjectThreadRows } from '#src/places/projects/use-project-threads.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import type { Attachment } from '../card/card-links.ts'
import type { CardSurroundings } from '../card/card-surroundings.ts'
import { usePeopleAndBots } from '../data/use-people-and-bots.ts'
import { useProjectOutputs } from '../library/use-project-outputs.ts'
import { PullRequestLinks } from '../pull-requests/pull-request-parts.tsx'
import { usePullRequests } from '../pull-requests/use-pull-requests.ts'
import { ThreadStateMark } from '../threads/thread-status.tsx'
import { CardsBoard, type CardsBoardProps } from './cards-board.tsx'
import { useOpenAttachment } from './open-attachment.ts'

type Named = { readonly id: string; readonly name: string }
type ProjectBoardPaneProps = CardsBoardProps &
  Pick<CardSurroundings, 'sourcePlaceName' | 'onOpenSourceMessage' | 'onOpenThread' | 'onStartThread'> & {
    readonly people: readonly Named[]
    readonly bots: readonly Named[]
  }

/** A project's board, with what the rest of the project knows of its cards. */
export function ProjectBoardPane(props: ProjectBoardPaneProps) {
  const { people, bots, sourcePlaceName, onOpenSourceMessage, onOpenThread, onStartThread, ...board } = props
  const { projectId } = board
  const threads = useProjectThreadRows(projectId)
  const { data: pulls = [] } = usePullRequests(projectId)
  const attachments = useAttachments(projectId)
  const openAttachment = useOpenAttachment(projectId)
  const { all, whoIs } = usePeopleAndBots(people, bots)
  const surroundings: CardSurroundings = {
    people: all,
    whoIs,
    threads,
    threadTitle: threadId => threads.find(({ id }) => id === threadId)?.title,
    threadMark(threadId) {
      const state = threads.find(({ id }) => id === threadId)?.state
      return state && <ThreadStateMark state={state} />
    },
    threadPullRequest: threadId => <PullRequestLinks pulls={pulls.filter(pull => pull.threadId === threadId)} />,
    attachments,
    onOpenAttachment: attachment => void openAttachment(attachment),
    sourcePlaceName,
    onOpenSourceMessage,
    onOpenThread,
    onStartThread,
  }
  return <CardsBoard {...board} surroundings={surroundings} />
}

/** The project's files, then its outputs, the newest first. */
function useAttachments(projectId: string): readonly Attachment[] {
  const { data: files } = useRecordsView(fileRecords, 'list', { placeId: projectId })
  const outputs = useProjectOutputs(projectId)
  return useMemo(
    () => [
      ...(files ?? [])
        .filter(({ state }) => state === 'ready')
        .map(({ id, name, contentType }) => ({ kind: 'file', id, name, contentType }) as const),
      ...outputs.map(
        ({ id, title, contentType, url }) => ({ kind: 'output', id, name: title, contentType, url }) as const,
      ),
    ],
    [files, outputs],
  )
}
