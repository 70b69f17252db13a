import { type ReactNode, useState } from 'react'
import { MwMessageGroup, MwMessageList } from '#design/message/message.tsx'
import { Text } from '#design/type/text.tsx'
import { MembersContext } from '#src/people/looks/member-look.ts'
import type { PolledPort } from '../session/session-port.ts'
import { emptySession, reduceSessionLine, type SessionState } from '../session/session-state.ts'
import { SessionAuthorContext, SessionRowActionsContext } from './session-contexts.ts'
import { SessionLook } from './session-look.tsx'
import { SessionPane } from './session-pane.tsx'
import { sessionRowNodes } from './session-row-nodes.tsx'
import { sessionRows } from './session-rows.tsx'

const at = '2026-05-03T08:00:00.000Z'
const call = (tool: string, error?: string) => ({ type: 'call', tool, ...(error && { ok: false, error }) })
const file = { key: 'k', name: 'sidebar-notes.md', type: 'text/markdown', size: 2140 }

const lines = [
  { type: 'message', messageId: 'm1', by: 'u1', text: 'Keep the **width** of the sidebar, please.', files: [file] },
  { type: 'text', text: 'I look at how the panes keep theirs.' },
  call('file.read'),
  call('web.fetch', 'No answer'),
  call('web.fetch'),
  {
    type: 'text',
    text: 'The width is kept now, once for all projects.\n\n- It is read before the first picture.\n- A double click takes it back.',
  },
  { type: 'idle' },
  { type: 'message', messageId: 'wake:pullRequest:1', by: 'x', text: 'x' },
  call('pullRequest.get'),
  { type: 'failed' },
  { type: 'message', messageId: 'm2', by: 'u2', text: 'Try again?' },
  { type: 'message', messageId: 'm3', by: 'u2', text: 'The other server is up again.' },
  call('web.fetch'),
  { type: 'delta', text: 'It works again. I am' },
].map(line => ({ at, ...line }))

const { items } = lines.reduce((state: SessionState, line) => reduceSessionLine(state, line), emptySession)
const people = [
  { id: 'u1', name: 'Mara' },
  { id: 'u2', name: 'Tomás' },
]
const worker = { name: 'Sidebar', bot: true, worker: 'thread' } as const

const Around = ({ children }: { readonly children: ReactNode }) => (
  <MembersContext value={people}>
    <SessionAuthorContext value={worker}>
      <SessionRowActionsContext value={{ onCreateCard() {} }}>{children}</SessionRowActionsContext>
    </SessionAuthorContext>
  </MembersContext>
)

/** A session that has said all of it. */
const portOf = (text: string): PolledPort => ({
  follow: async from => (from === 0 ? new Response(text).body : null),
  send: async () => {},
  stop: async () => {},
})
const full = lines.map(line => `${JSON.stringify(line)}\n`).join('')

function Thread({ text, height }: { readonly text: string; readonly height: number }) {
  const [session] = useState(() => portOf(text))
  return (
    <Around>
      <div style={{ display: 'flex', height }}>
        <SessionPane
          projectId="p1"
          threadId="t1"
          canWrite
          empty={<Text muted>Replies from this thread show here.</Text>}
          chat={{ session, viewerId: 'u2', rows: sessionRows }}
          onSide={async () => true}
          onStop={text ? () => {} : undefined}
        />
      </div>
    </Around>
  )
}

export const examples = {
  'a thread': <Thread text={full} height={900} />,
  'a thread in which nothing has happened': <Thread text="" height={200} />,
  'between two': (
    <Around>
      <MwMessageList variant="labeled">
        {sessionRowNodes(items, sessionRows).map(({ key, node, speaker }, index, all) => (
          <MwMessageGroup key={key}>
            <SessionLook viewerId="u2" first={speaker === undefined || speaker !== all[index - 1]?.speaker}>
              {node}
            </SessionLook>
          </MwMessageGroup>
        ))}
      </MwMessageList>
    </Around>
  ),
}
