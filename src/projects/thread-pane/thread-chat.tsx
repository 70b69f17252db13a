import type { ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { ThreadTimeline } from '../thread-timeline/thread-timeline.tsx'

type ThreadChatProps = {
  readonly projectId: string
  readonly threadId: string
  readonly viewerId: string | undefined
  readonly canWrite: boolean
  /** Says so while nothing was written. */
  readonly empty: boolean
  readonly brief: ReactNode
  readonly side: ReactNode
  readonly onSide?: (question: string) => void
  readonly onFork?: (words?: string) => void
  readonly onStop?: () => void
}

export const ThreadChat = ({ projectId, threadId, empty, brief, side }: ThreadChatProps) => (
  <MwStack grow gap={3}>
    {brief}
    <ThreadTimeline
      projectId={projectId}
      threadId={threadId}
      empty={empty && <EmptyState icon="thread" title="Replies from this thread show here." />}
      chat={[]}
      Chat={MwStack}
    />
    {side}
  </MwStack>
)
