import type { Link, Nodes, Parent, Parents, PhrasingContent, Root, Text } from 'mdast'
import { isCodeLanguage } from '../file-kinds.ts'
import { ESCAPED_PIPE, showHidden } from './chat-prepass.ts'

const MARK = '||'
const SUBTEXT = '-# '

/** Text that hides until somebody wants to see it. */
interface SpoilerNode extends Parent {
  type: 'spoiler'
  children: PhrasingContent[]
  data: { hName: 'span'; hProperties: { 'data-spoiler': '' } }
}

declare module 'mdast' {
  interface PhrasingContentMap {
    spoiler: SpoilerNode
  }
  interface RootContentMap {
    spoiler: SpoilerNode
  }
}

/** Finds the chat's own marks in the tree of a text that went through the pre-pass. */
export const remarkChatDialect = () => (tree: Root, file: { readonly value: unknown }) => {
  const source = String(file.value)
  showFirstLines(tree, source)
  markChildren(tree, source)
  restorePipes(tree, false)
}

/** Words behind an opening fence are the first line of the code, unless they follow its language: `js title="a.js"`. */
function showFirstLines(node: Nodes, source: string) {
  if (node.type === 'code' && node.meta && !(node.value && isCodeLanguage(node.lang ?? ''))) {
    const first = /^[`~]+[ \t]*(.*)/.exec(source.slice(node.position?.start.offset))?.[1] ?? ''
    Object.assign(node, { lang: null, meta: null, value: node.value ? `${first}\n${node.value}` : first })
  }
  if ('children' in node) for (const child of node.children) showFirstLines(child, source)
}

function markChildren(parent: Parents, source: string) {
  endLinksAtMarks(parent, source)
  parent.children.forEach(child => markSubtext(child, source))
  for (const child of parent.children) if ('children' in child) markChildren(child, source)
  if (parent.children.some(holdsMark)) setChildren(parent, withSpoilers(parent.children))
}

/** A bare address takes the closing `||` behind it for a part of itself. */
function endLinksAtMarks(parent: Parents, source: string) {
  let isInSpoiler = false
  const children = parent.children.flatMap((child): readonly Nodes[] => {
    const pieces = isInSpoiler && child.type === 'link' ? endAtMark(child, source) : [child]
    for (const piece of pieces)
      if (piece.type === 'text' && countMarks(piece.value) % 2 === 1) isInSpoiler = !isInSpoiler
    return pieces
  })
  setChildren(parent, children)
}

function endAtMark(link: Link, source: string): readonly (Link | Text)[] {
  const [text] = link.children
  if (link.children.length !== 1 || text?.type !== 'text' || !isBareAddress(link, text.value, source)) return [link]
  const end = text.value.indexOf(MARK)
  if (end < 0) return [link]
  const rest: Text = { type: 'text', value: text.value.slice(end) }
  if (end === 0) return [rest]
  const url = link.url.slice(0, end - text.value.length)
  return [{ ...link, url, children: [{ type: 'text', value: text.value.slice(0, end) }] }, rest]
}

/** The parser gives some of these, such as `www.` addresses, no position. */
function isBareAddress(link: Link, text: string, source: string): boolean {
  const start = link.position?.start.offset
  return link.url.endsWith(text) && (start === undefined || !'[<'.includes(source.charAt(start)))
}

function markSubtext(node: Nodes, source: string) {
  if (node.type !== 'paragraph') return
  const [text] = node.children
  if (text?.type !== 'text' || !text.value.startsWith(SUBTEXT)) return
  const start = (text.position ?? node.position)?.start.offset
  if (start === undefined || source[start] !== '-') return // escaped
  text.value = text.value.slice(SUBTEXT.length)
  node.data = { ...node.data, hProperties: { 'data-subtext': '' } }
}

/** Pairs the marks of one parent. One without a partner, or with nothing between them, stays text. */
function withSpoilers(children: readonly Nodes[]): readonly Nodes[] {
  const pieces = children.flatMap((child): readonly (Nodes | typeof MARK)[] =>
    holdsMark(child) ? splitAtMarks(child) : [child],
  )
  const result: Nodes[] = []
  for (let index = 0; index < pieces.length; index++) {
    const piece = pieces[index]
    if (piece !== MARK) {
      if (piece) result.push(piece)
      continue
    }
    const end = pieces.indexOf(MARK, index + 1)
    if (end <= index + 1) {
      result.push({ type: 'text', value: MARK })
      continue
    }
    const hidden = pieces.slice(index + 1, end) as PhrasingContent[]
    result.push({ type: 'spoiler', children: hidden, data: { hName: 'span', hProperties: { 'data-spoiler': '' } } })
    index = end
  }
  return result
}

function splitAtMarks({ value }: Text): readonly (Text | typeof MARK)[] {
  return value
    .split(MARK)
    .flatMap((text, index) => [
      ...(index > 0 ? ([MARK] as const) : []),
      ...(text ? [{ type: 'text' as const, value: text }] : []),
    ])
}

const holdsMark = (node: Nodes): node is Text => node.type === 'text' && node.value.includes(MARK)
const countMarks = (text: string) => text.split(MARK).length - 1

/** What stood inside of a parent may stand there again; the types can't say so. */
function setChildren(parent: Parents, children: readonly Nodes[]) {
  parent.children = children as typeof parent.children
}

function restorePipes(node: Nodes, isInTable: boolean) {
  if ('value' in node) node.value = restored(node.value, isInTable || node.type === 'text' ? '|' : String.raw`\|`)
  if ('url' in node) node.url = restored(node.url, '|')
  if ('title' in node && node.title) node.title = restored(node.title, '|')
  if ('alt' in node && node.alt) node.alt = restored(node.alt, '|')
  if ('lang' in node && node.lang) node.lang = showHidden(node.lang)
  if ('children' in node) for (const child of node.children) restorePipes(child, isInTable || node.type === 'table')
}

const restored = (text: string, pipe: string) => showHidden(text).replaceAll(ESCAPED_PIPE, pipe)
