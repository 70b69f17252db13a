import type { Nodes, Parents, PhrasingContent } from 'mdast'

/** Puts a node in the place of each piece of text that the pattern finds. Where `make` gives none, the text stays. */
export function replaceTexts(
  parent: Parents,
  pattern: RegExp,
  make: (match: RegExpExecArray) => PhrasingContent | undefined,
  isClosed: (node: Nodes) => boolean = () => false,
): void {
  const children = parent.children.flatMap((child): readonly Nodes[] => {
    if (child.type === 'text') return split(child.value)
    if ('children' in child && !isClosed(child)) replaceTexts(child, pattern, make, isClosed)
    return [child]
  })
  parent.children = children as typeof parent.children // only texts were replaced, and by what may stand beside them

  function split(text: string): readonly PhrasingContent[] {
    const pieces: PhrasingContent[] = []
    let end = 0
    for (const match of text.matchAll(pattern)) {
      const node = make(match)
      if (!node) continue
      if (match.index > end) pieces.push({ type: 'text', value: text.slice(end, match.index) })
      pieces.push(node)
      end = match.index + match[0].length
    }
    return end < text.length || text === '' ? [...pieces, { type: 'text', value: text.slice(end) }] : pieces
  }
}
