import type { Nodes } from 'mdast'
import { readMarkdown } from './read-markdown.ts'

/** Numbers of the lines, from 0, on which a text holds code and the chat's own marks mean nothing. */
export type CodeLines = {
  readonly all: ReadonlySet<number>
  /** Without the first line of each piece of code. */
  readonly inner: ReadonlySet<number>
}

/** Finds fenced and indented blocks, and inline code that goes on over a line's end. */
export function findCodeLines(text: string): CodeLines {
  const all = new Set<number>()
  const inner = new Set<number>()
  if (/`|~~~| {4}|\t/.test(text)) collect(readMarkdown(text))
  return { all, inner }

  function collect(node: Nodes) {
    if ('children' in node) node.children.forEach(collect)
    if (!node.position || !(node.type === 'code' || node.type === 'inlineCode')) return
    const first = node.position.start.line - 1
    const last = node.position.end.line - 1
    if (node.type === 'inlineCode' && first === last) return
    for (let line = first; line <= last; line++) {
      all.add(line)
      if (line > first) inner.add(line)
    }
  }
}
