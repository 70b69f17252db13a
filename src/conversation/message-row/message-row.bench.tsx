import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { actions, Conversation, rowMessage, rows } from './message-row.examples.tsx'
import { MessageRow } from './message-row.tsx'

/** As many as a window shows. */
const ROWS = 30
const act = { current: actions }
const { author, authorId = '' } = rows[0]?.m ?? { author: { name: '' } }
let count = 0

function mountRows(row: (text: string) => ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  const texts = Array.from({ length: ROWS }, () => `Message ${count++} of a long conversation`)
  flushSync(() => root.render(<Conversation>{texts.map(row)}</Conversation>))
  host.getBoundingClientRect()
  root.unmount()
  host.remove()
}

export const benches = [
  {
    name: `${ROWS} messages, against their bare text`,
    atMost: 14, // a message takes some 0.4 ms
    run: () => mountRows(text => <MessageRow key={text} m={rowMessage(text, { author, authorId, text })} act={act} />),
    baseline: () =>
      mountRows(text => (
        <article key={text}>
          <span>ML</span>
          <div>
            <button>{author.name}</button>
            <time>9:41</time>
            <p>{text}</p>
          </div>
        </article>
      )),
  },
]
