import { type ReactNode, useMemo } from 'react'
import { Note } from '#design/type/text.tsx'
import { threadPlaceId } from '#modules/project/place.ts'
import { SessionAuthorContext } from '#src/conversation/session-pane/session-contexts.ts'
import { type SessionChat, SessionPane } from '#src/conversation/session-pane/session-pane.tsx'
import { sessionRows } from '#src/conversation/session-pane/session-rows.tsx'
import { threadSessionPort } from '#src/conversation/session/session-ports.ts'
import { useThreadsStepModel } from '#src/models/settings/use-step-model.ts'
import { useWorkerAuthor } from '#src/people/looks/worker-author.tsx'
import { ProjectFileDrop } from '../chat/project-file-drop.tsx'
import { MadeInThisThread } from '../thread-timeline/made-in-this-thread.tsx'
import { ThreadPlusSlot } from '../thread-timeline/thread-plus-menu.tsx'
import { ThreadRecords } from '../thread-timeline/thread-records.tsx'

type ThreadChatProps = {
  readonly projectId: string
  readonly threadId: string
  readonly viewerId: string | undefined
  readonly canWrite: boolean
  /** Says so while nothing was written. */
  readonly empty: boolean
  readonly brief: ReactNode
  readonly side: ReactNode
  readonly onSide?: (question: string) => Promise<boolean>
  readonly onFork?: (words?: string) => Promise<boolean>
  readonly onStop?: () => void
}

/** What is written in a thread, and what else happened in it. */
export function ThreadChat({ viewerId, empty, side, ...pane }: ThreadChatProps) {
  const { projectId, threadId, canWrite } = pane
  const model = useThreadsStepModel(threadPlaceId(projectId, threadId))?.value
  const authorOf = useWorkerAuthor()
  const author = useMemo(
    () => authorOf('', undefined, { worker: 'thread', ...(model && { model }) }),
    [authorOf, model],
  )
  const chat: SessionChat | undefined =
    viewerId === undefined
      ? undefined
      : {
          session: threadSessionPort(threadId, projectId),
          viewerId,
          rows: sessionRows,
          ...(canWrite && { Attach: ProjectFileDrop }),
          Plus: ThreadPlusSlot,
        }
  return (
    <SessionAuthorContext value={author}>
      <SessionPane
        {...pane}
        chat={chat}
        Records={ThreadRecords}
        side={
          <>
            <MadeInThisThread projectId={projectId} threadId={threadId} />
            {side}
          </>
        }
        empty={empty && <Note>Replies from this thread show here.</Note>}
      />
    </SessionAuthorContext>
  )
}
