import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import '#design/sheets.css'
import { emptySession, reduceSessionLine, type SessionState } from '../session/session-state.ts'
import { SessionAuthorContext } from './session-contexts.ts'
import { SessionList } from './session-pane.tsx'
import { sessionRowNodes } from './session-row-nodes.tsx'
import { sessionRows } from './session-rows.tsx'

const author = { name: 'Tide', bot: true }
const at = '2026-05-03T08:00:00.000Z'

/** A session with so many answers, whose last one grows by a word with every call. */
function growingSession(answers: number): () => void {
  let state: SessionState = emptySession
  const add = (line: object) => void (state = reduceSessionLine(state, { at, ...line }))
  for (let index = 0; index < answers; index++) {
    add({ type: 'message', messageId: `m${index}`, by: 'u1', text: `Question ${index}` })
    add({ type: 'call', tool: 'web.fetch' })
    add({ type: 'text', text: `Answer **${index}**` })
    add({ type: 'idle' })
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  let text = 'Now'
  return () => {
    text = text.length > 500 ? 'Now' : `${text} more`
    add({ type: 'delta', text })
    const rows = sessionRowNodes(state.items, sessionRows).map(({ node }) => node)
    flushSync(() =>
      root.render(
        <SessionAuthorContext value={author}>
          <SessionList>{rows}</SessionList>
        </SessionAuthorContext>,
      ),
    )
  }
}

export const benches = [
  {
    name: 'a word more below 200 answers of a worker, against 5',
    atMost: 8, // some 2 ms; React walks over each row
    run: growingSession(200),
    baseline: growingSession(5),
  },
]
