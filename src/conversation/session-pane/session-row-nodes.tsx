import { type ReactNode, use } from 'react'
import { Message, MwMessageBody } from '#design/message/message.tsx'
import { Meta } from '#design/type/text.tsx'
import { foldSessionRows } from '../session/fold-session-rows.ts'
import type { SessionItem } from '../session/session-items.ts'
import type { SessionRow } from '../session/session-row.ts'
import { SessionLookContext } from './session-contexts.ts'
import type { SessionRowRenderers } from './session-rows.tsx'

/** A drawn row. Neighbours with the same speaker belong together. */
export type SessionRowNode = {
  readonly key: string
  readonly node: ReactNode
  readonly at?: string
  readonly speaker?: string
}

/** The same row gives the same node, which isn't drawn again. */
const known = new WeakMap<SessionRow, { readonly renderers: SessionRowRenderers; readonly node: SessionRowNode }>()

export const sessionRowNodes = (
  items: readonly SessionItem[],
  renderers: SessionRowRenderers,
): readonly SessionRowNode[] =>
  foldSessionRows(items).map(row => {
    const last = known.get(row)
    if (last?.renderers === renderers) return last.node
    const { key, at } = row
    const node = { key, at, node: nodeOf(row, renderers), speaker: speakerOf(row) }
    known.set(row, { renderers, node })
    return node
  })

function nodeOf(row: SessionRow, { Reply, Person }: SessionRowRenderers): ReactNode {
  switch (row.kind) {
    case 'reply': {
      const { kind: _, key, ...reply } = row
      return <Reply key={key} rowKey={key} {...reply} />
    }
    case 'person': {
      const { kind: _, key, ...message } = row
      return <Person key={key} rowKey={key} {...message} />
    }
    case 'wake':
      return <Line key={row.key}>{row.line}</Line>
    case 'problem':
      return <Line key={row.key}>This thread’s run stopped with a problem.</Line>
  }
}

const speakerOf = (row: SessionRow) =>
  row.kind === 'reply' ? 'reply' : row.kind === 'person' ? `person:${row.by}` : undefined

function Line({ children }: { readonly children: string }) {
  const line = <Meta as="p">{children}</Meta>
  if (use(SessionLookContext)) return line
  // Below the texts of the messages, not below their pictures.
  return (
    <Message>
      <MwMessageBody>{line}</MwMessageBody>
    </Message>
  )
}
