import type { ReactNode } from 'react'

/** Something between the messages of the project's chat. */
export type ProjectRecordRow = {
  readonly key: string
  readonly kind: 'open-ask' | 'other'
  /** In epoch milliseconds. */
  readonly at: number
  readonly node: ReactNode
}

type ChatNode = { readonly key: string; readonly at?: string; readonly speaker?: string }

export type ChatRun<Node> =
  | { readonly kind: 'chat'; readonly nodes: readonly Node[] }
  | { readonly kind: 'records'; readonly rows: readonly ProjectRecordRow[] }

/**
 * Puts records between messages by time. Of the same time the record comes first, and a message that is on its way
 * stays last. The records are sorted.
 */
export function interleaveChatAndRecords<Node extends ChatNode>(
  nodes: readonly Node[],
  rows: readonly ProjectRecordRow[],
): readonly ChatRun<Node>[] {
  const runs: ChatRun<Node>[] = []
  /** Those of the run that goes on. */
  let said: Node[] | undefined
  let placed = 0
  const placeRows = (end: number) => {
    if (end <= placed) return
    runs.push({ kind: 'records', rows: rows.slice(placed, end) })
    placed = end
    said = undefined
  }
  for (const node of nodes) {
    const at = Date.parse(node.at ?? '')
    const next = Number.isNaN(at) ? -1 : rows.findIndex(row => row.at > at)
    placeRows(next < 0 ? rows.length : next)
    if (!said) runs.push({ kind: 'chat', nodes: (said = []) })
    said.push(node)
  }
  placeRows(rows.length)
  return runs
}

/** What one speaker says without a break. Lines without a speaker stand alone. */
export function groupBySpeaker<Node extends ChatNode>(nodes: readonly Node[]): readonly (readonly Node[])[] {
  const groups: Node[][] = []
  for (const node of nodes) {
    const last = groups.at(-1)
    if (node.speaker !== undefined && last?.[0]?.speaker === node.speaker) last.push(node)
    else groups.push([node])
  }
  return groups
}
