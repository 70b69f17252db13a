import { memo } from 'react'
import { MwMessageGroup, MwMessageList } from '#design/message/message.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { SessionLook } from '#src/conversation/session-pane/session-look.tsx'
import type { SessionRowNode } from '#src/conversation/session-pane/session-row-nodes.tsx'
import { type ChatRun, groupBySpeaker, type ProjectRecordRow } from './chat-runs.ts'

type ProjectChatBodyProps = { readonly runs: readonly ChatRun<SessionRowNode>[]; readonly viewerId: string }

/** What was said in a project's chat, and what happened meanwhile. Other news of the project don't draw it again. */
export const ProjectChatBody = memo(function ProjectChatBody({ runs, viewerId }: ProjectChatBodyProps) {
  if (runs.length === 0) {
    return <EmptyState icon="message" title="Say what you want to build or ask a question about this project." />
  }
  return runs.map(run =>
    run.kind === 'records' ? (
      <RecordRows key={`records:${run.rows[0]?.key}`} records={run.rows} />
    ) : (
      <MwMessageList key={`chat:${run.nodes[0]?.key}`} variant="labeled">
        {groupBySpeaker(run.nodes).map(group => (
          <MwMessageGroup key={group[0]?.key}>
            {group.map(({ key, node }, at) => (
              <SessionLook key={key} viewerId={viewerId} first={at === 0}>
                {node}
              </SessionLook>
            ))}
          </MwMessageGroup>
        ))}
      </MwMessageList>
    ),
  )
})

export const RecordRows = ({ records }: { readonly records: readonly ProjectRecordRow[] }) => (
  <MwStack gap={2}>
    {records.map(({ key, kind, node }) => (
      <div key={key} data-record={kind}>
        {node}
      </div>
    ))}
  </MwStack>
)
