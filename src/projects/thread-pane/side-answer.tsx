import { MutedText } from '#design/type/text.tsx'
import type { Thread } from '#modules/thread/data.ts'
import { SessionList } from '#src/conversation/session-pane/session-pane.tsx'
import { sessionRowNodes } from '#src/conversation/session-pane/session-row-nodes.tsx'
import { sessionRows } from '#src/conversation/session-pane/session-rows.tsx'
import { threadSessionPort } from '#src/conversation/session/session-ports.ts'
import { useSession } from '#src/conversation/session/use-session.ts'

type SideAnswerListProps = { readonly thread: Pick<Thread, 'id' | 'projectId'>; readonly viewerId: string }

/** What a side thread answered. */
export function SideAnswerList({ thread: { id, projectId }, viewerId }: SideAnswerListProps) {
  const { items } = useSession(threadSessionPort(id, projectId), viewerId)
  if (items.length === 0) return <MutedText>No answer yet.</MutedText>
  return <SessionList>{sessionRowNodes(items, sessionRows).map(({ node }) => node)}</SessionList>
}
