import type { Nodes } from 'mdast'
import { cutText, shortText } from '../cut-text.ts'
import { chatMarkdownPrepass } from './chat-prepass.ts'
import { readMessage } from './read-markdown.ts'
import { remarkChatDialect } from './remark-chat-dialect.ts'
import { deepNestingPattern } from './deep-nesting.ts'

/** Finds anything that could be a mark. Most messages have none, and parsing them would take longest of all. */
const MAY_HAVE_MARKS = /[*_~`[\\|<&\r]|^\s*(?::?-|[+#=>]|\d+[.)])/m

/** A line shows less, but a mention or a link takes many times the room of its name. */
const MAX_PREVIEWED = 1000

/**
 * A message without its marks, in one line, or with `lines` in as many as it has. Of a long one no more is read than
 * `within`.
 */
export function toPlainText(message: string, { lines = false, within = Infinity } = {}): string {
  const text = beginningOf(message, within)
  const isPlain = !MAY_HAVE_MARKS.test(text) || deepNestingPattern.test(text)
  const plain = isPlain ? text : flatten(parse(text))
  if (!lines) return inOneLine(plain)
  return plain.split('\n').map(inOneLine).filter(Boolean).join('\n')
}

/** A message as a preview of one line shows it, which cuts it where its room ends. */
export const previewText = (message: string): string => toPlainText(message, { within: MAX_PREVIEWED })

/** How a message begins, without its marks. */
export const firstWords = (text: string, length: number): string =>
  shortText(toPlainText(text, { within: 10 * length }), length)

/** Without a spoiler or a link that the cut leaves open: what they hide would show. */
function beginningOf(text: string, length: number): string {
  const cut = cutText(text, length)
  if (cut === text) return text
  const isSpoilerOpen = cut.split('||').length % 2 === 0
  return cut.slice(0, isSpoilerOpen ? cut.lastIndexOf('||') : undefined).replace(/\[[^[\]]*(\](\([^)]*)?)?$/, '')
}

/** Most messages have no address, and parsing them would take longest of all. */
const MAY_HAVE_LINKS = /:\/\/|www\./i

/** The addresses that a message shows. What hides in a spoiler stays hidden. */
export function linksIn(message: string): readonly string[] {
  if (!MAY_HAVE_LINKS.test(message) || deepNestingPattern.test(message)) return []
  const nodes = shownIn(parse(message))
  const definitions = nodes.filter(node => node.type === 'definition')
  return nodes.flatMap(node => {
    // A picture is shown as a link.
    if (node.type === 'link' || node.type === 'image') return node.url
    if (node.type !== 'linkReference' && node.type !== 'imageReference') return []
    return definitions.find(({ identifier }) => identifier === node.identifier)?.url ?? []
  })
}

const shownIn = (node: Nodes): readonly Nodes[] =>
  'children' in node && node.type !== 'spoiler' ? [node, ...node.children.flatMap(shownIn)] : [node]

const inOneLine = (text: string) => text.replace(/\s+/g, ' ').trim()

function parse(text: string) {
  const value = chatMarkdownPrepass(text)
  const tree = readMessage(value)
  remarkChatDialect()(tree, { value })
  return tree
}

function flatten(node: Nodes): string {
  if (node.type === 'spoiler') return '▮▮▮'
  if (node.type === 'break') return '\n'
  if (node.type === 'image' || node.type === 'imageReference') return node.alt ?? ''
  if ('value' in node) return node.value
  const text = 'children' in node ? node.children.map(flatten).join(separators[node.type] ?? '') : ''
  // `3. Mai` is a date.
  return node.type === 'list' && node.ordered && node.children.length === 1 ? `${node.start}. ${text}` : text
}

const separators: Partial<Record<Nodes['type'], string>> = {
  tableRow: ' ',
  root: '\n',
  blockquote: '\n',
  list: '\n',
  listItem: '\n',
  table: '\n',
}
