import { type Extensions, getSchema, type JSONContent, type MarkdownToken, type NodeConfig } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { OrderedList, TaskItem, TaskList } from '@tiptap/extension-list'
import Paragraph from '@tiptap/extension-paragraph'
import { TableKit } from '@tiptap/extension-table'
import { MarkdownManager } from '@tiptap/markdown'
import StarterKit from '@tiptap/starter-kit'
import { updateYFragment, yDocToProsemirrorJSON } from '@tiptap/y-tiptap'
import { applyUpdate, ContentType, Doc, encodeStateAsUpdate, Item, type Transaction, XmlElement, XmlText } from 'yjs'
import { REST_OF_ADDRESS } from './markdown/address-end.ts'

/** Addresses that are no links yet. Markdown reads them as they are, so nothing in them may be escaped. */
const ADDRESS = new RegExp(String.raw`(?:https?://|www\.)${REST_OF_ADDRESS}|(?<![\w.+-])[\w.+-]+@[\w-]+\.`, 'g')
const isLinkOrCode = ({ marks = [] }: JSONContent) => marks.some(({ type }) => type === 'link' || type === 'code')

/** Stands for addresses and lines of code for a while. No text has such letters. */
const HIDDEN = '\uFDD0'
const HIDDEN_BLANK = '\uFDD1'

function keepAddresses(node: JSONContent, render: (node: JSONContent) => string): string {
  const addresses: string[] = []
  const hide = (address: string) => HIDDEN + (addresses.push(address.replaceAll('<', '&lt;')) - 1) + HIDDEN
  const content = node.content?.map(part =>
    part.text && !isLinkOrCode(part) ? { ...part, text: part.text.replace(ADDRESS, hide) } : part,
  )
  return render({ ...node, content }).replace(/\uFDD0(\d+)\uFDD0/g, (hidden, index) => addresses[index] ?? hidden)
}

// A paragraph that begins like a heading, a list, a quotation or a rule would be one at the next reading.
const SafeParagraph = Paragraph.extend({
  renderMarkdown(paragraph, renderer, context) {
    return keepAddresses(paragraph, node =>
      (this.parent?.(node, renderer, context) ?? renderer.renderChildren(node.content ?? []))
        .replace(/^(\s*)(#{1,6}(?=\s|$)|[-+>](?=\s|$)|>|=+(?=\s*$)|-{3,})/gm, '$1\\$2')
        .replace(/^(\s*\d{1,9})([.)])(?=\s|$)/gm, '$1\\$2')
        // A line without words would end the paragraph.
        .replace(/(?: {2}\n){2,}/g, breaks => breaks.replaceAll('  \n', '<br>')),
    )
  },
})
const safeHeading: Partial<NodeConfig> = {
  renderMarkdown(heading, renderer, context) {
    return keepAddresses(heading, node => (this.parent?.(node, renderer, context) ?? '').replace(/ {2}\n/g, '<br>'))
  },
}

// Code that holds a fence needs a longer one around it, and one that stands further to the right is one too.
const safeFence: Partial<NodeConfig> = {
  parseMarkdown(token, helpers) {
    return this.parent?.({ ...token, raw: token.raw?.trimStart() }, helpers) ?? []
  },
  renderMarkdown(node, renderer, context) {
    const block = this.parent?.(node, renderer, context) ?? ''
    const fences = block.slice(3, -3).match(/`{3,}/g) ?? []
    return block.replace(/^```|```$/g, '`'.repeat(Math.max(2, ...fences.map(fence => fence.length)) + 1))
  },
}
// Behind a bullet without words, a blank would make it a line of text at the next reading. Below another its writer puts a
// blank there that its reader takes for words. A picture is read as one only beside the bullet.
const safeItem: Partial<NodeConfig> = {
  parseMarkdown(token, helpers) {
    const tokens = token.tokens?.filter(({ text }, index) => index > 0 || text !== '&nbsp;')
    return this.parent?.({ ...token, tokens }, helpers) ?? []
  },
  renderMarkdown(node, renderer, context) {
    return (this.parent?.(node, renderer, context) ?? '')
      .replace(/^(-|\d+\.) (?:&nbsp;)?\n +(?=!\[)/, '$1 ')
      .replace(/^- (?=\n|$)/, '-')
      .replace(/\n(?=<)/g, '\n  ')
  },
}
// Lines in the cells of a table are written with it. Without a page the reader would take it for words.
const safeBreak: Partial<NodeConfig> = {
  markdownTokenizer: {
    name: 'br',
    level: 'inline',
    start: text => text.search(/<br\b/i),
    tokenize(text) {
      const [raw] = /^<br\s*\/?>[ \t]*\n?/i.exec(text) ?? []
      return raw ? { type: 'br', raw } : undefined
    },
  },
}
// Its writer makes one blank of any. Between Japanese names stands a wide one.
const WIDE_BLANK = '\u3000'
const safeTable: Partial<NodeConfig> = {
  // Cells from a spreadsheet have no header, so one without words is written above them.
  parseMarkdown(token, helpers) {
    const isBare = token.rows?.length > 0 && token.header?.every(({ text }: MarkdownToken) => !text)
    return this.parent?.(isBare ? { ...token, header: undefined } : token, helpers) ?? []
  },
  renderMarkdown(node, renderer, context) {
    const hidden: JSONContent = JSON.parse(JSON.stringify(node).replaceAll(WIDE_BLANK, HIDDEN_BLANK))
    return (this.parent?.(hidden, renderer, context) ?? '').replaceAll(HIDDEN_BLANK, WIDE_BLANK)
  },
}
const safe: Readonly<Record<string, Partial<NodeConfig>>> = {
  codeBlock: safeFence,
  hardBreak: safeBreak,
  heading: safeHeading,
  listItem: safeItem,
  table: safeTable,
}
const withSafe = (known: Extensions[number]) => (safe[known.name] ? known.extend(safe[known.name]) : known)
const SafeKit = StarterKit.extend({
  addExtensions() {
    return (this.parent?.() ?? []).map(withSafe)
  },
})
const SafeTableKit = TableKit.extend({
  addExtensions() {
    return (this.parent?.() ?? []).map(withSafe)
  },
})

// Its reader leaves a blank before each line that stands below a number, one more at each reading.
const SafeOrderedList = OrderedList.extend({
  markdownTokenizer: {
    name: 'orderedList',
    level: 'block',
    start: () => -1,
    tokenize(text, tokens, lexer) {
      const read = OrderedList.config.markdownTokenizer?.tokenize
      const raw = read?.(text, tokens, { ...lexer, inlineTokens: () => [], blockTokens: () => [] })?.raw
      if (!raw) return undefined
      const blockTokens = (hidden: string) => lexer.blockTokens(hidden.replaceAll(HIDDEN, ''))
      return { ...read?.(movedLeft(hideCode(raw)), tokens, { ...lexer, blockTokens }), raw }
    },
  },
})

const CODE = /^(([ \t]+)(`{3,}|~{3,}(?!~))[^`\n]*\n)((?:(?:\2.*|(?!\2)[ \t]*)\n)*?)(?=[ \t]+\3)/gm

/** Marks lines of code, until their block is read. Numbered ones would become items of the list. */
const hideCode = (list: string) =>
  list.replace(CODE, (_, fence: string, _blanks, _mark, code: string) => fence + code.replace(/\S.*/g, `${HIDDEN}$&`))

/** What ends the words behind a number, so that blanks begin to count. */
const BLOCK = /^\s*(?:$|[-+*>#]|```|~~~)/

/**
 * Takes away what the reader would leave, and as much from the lines below. One blank stays: without it a line may end the
 * list. Numbers that stand further to the left than those before them in the same list, as 10 below 9 does, would be lost.
 */
function movedLeft(list: string): string {
  let columns: readonly number[] = []
  let taken = 0
  let added = ''
  let isText = true
  let left: number | undefined
  const lines = list.split('\n').map(line => {
    const blanks = line.length - line.trimStart().length
    const marker = /^\s*(?:\d+|[a-z]{1,2}|[ivxlcdm]+)[.)](?= )/i.exec(line)?.[0]
    if (marker) {
      const start = marker.replaceAll('\t', '    ').search(/\S/)
      const column = columns.find(known => known >= start) ?? start
      columns = [...columns.filter(known => known < column), column]
      taken = marker.length
      added = ' '.repeat(column - blanks)
      isText = true
      left = undefined
      return added + line
    }
    isText &&= !BLOCK.test(line)
    if (!isText && line.trim()) left ??= Math.max(0, blanks - taken)
    return added + line.slice(Math.min(left ?? blanks, Math.max(0, blanks - 1)))
  })
  return lines.join('\n')
}

/** What a live document can hold. The editor and the service must agree, else one removes what the other wrote. */
export const documentExtensions: Extensions = [
  SafeKit.configure({
    undoRedo: false,
    trailingNode: false,
    paragraph: false,
    orderedList: false,
    link: { openOnClick: false },
    codeBlock: { enableTabIndentation: true, tabSize: 2 },
  }),
  SafeParagraph,
  SafeOrderedList,
  SafeTableKit,
  Image,
  TaskList,
  TaskItem.configure({ nested: true }),
]

const schema = getSchema(documentExtensions)
const emptyDocument = schema.topNodeType.createAndFill()?.toJSON()
const markdown = new MarkdownManager({ extensions: documentExtensions })

/** Markdown wants a blank between a word, a mark and punctuation. Many languages have none there: `これは**「重要」**です`. */
const HAS_NO_BLANKS = /[\u0590-\u1dff\u2e80-\ud7ff\uff00-\uffef]/
/** Only brackets and quotation marks tell whether a mark beside them begins or ends. */
const PUNCTUATION = /(?![*~\p{Ps}\p{Pi}])[\p{P}\p{S}](?=[*~])|(?<=[*~])(?![*~\p{Pe}\p{Pf}])[\p{P}\p{S}]/gu
const BARE_ADDRESS = new RegExp(String.raw`^(?:https?://|www\.)${REST_OF_ADDRESS}`, 'i')
const reader = markdown.instance.Tokenizer.prototype
markdown.instance.use({
  hooks: {
    emStrongMask: text =>
      HAS_NO_BLANKS.test(text) ? text.replace(PUNCTUATION, found => '一'.repeat(found.length)) : text,
  },
  tokenizer: {
    url(text) {
      const [address] = BARE_ADDRESS.exec(text) ?? []
      return address ? reader.url.call(this, address) : false
    },
    emStrong(text, masked) {
      if (!text.startsWith('*') || !HAS_NO_BLANKS.test(masked)) return false
      return reader.emStrong.call(this, text, masked.replaceAll('~', 'a'))
    },
    del(text, masked, before = '') {
      // `3~5 days, 7~8 at most` strikes nothing out.
      if (!text.startsWith('~~')) return /[\p{L}\p{N}]/u.test(before) ? undefined : false
      if (!HAS_NO_BLANKS.test(masked)) return false
      return reader.del.call(this, text, masked.replaceAll('*', 'a'))
    },
  },
})

// Where marks overlap, the writer takes these for the second one. Without a page the reader would take them for words.
markdown.instance.use({
  extensions: [
    {
      name: 'htmlMark',
      level: 'inline',
      tokenizer(source) {
        const [raw, type, text] = /^<(strong|em)>((?:(?!<\/?\1>).)+)<\/\1>/s.exec(source) ?? []
        return raw && type && text ? { type, raw, text, tokens: this.lexer.inlineTokens(text) } : undefined
      },
    },
  ],
})

/** The reader compares each mark of a paragraph with all that follow. Where there are more than this, it reads none. */
const MAX_MARKS = 1000
/** Says where a link leads. `[api]: done` leads nowhere, and would be lost. */
const LINK_ADDRESS = /^ {0,3}\[[^[\]]*\]:\s*\S*(?:[/#:]|\.\w)/
markdown.instance.use({
  hooks: { emStrongMask: text => ((text.match(/[*_~]+/g)?.length ?? 0) > MAX_MARKS ? '' : text) },
  tokenizer: { def: text => (LINK_ADDRESS.test(text) ? false : undefined) },
})
// Words end before each `<` by themselves. It looked for the next `<u>` at every mark, which took minutes in a long line.
markdown.instance.defaults.extensions?.startInline?.splice(0)

/**
 * Gives every line its text before anybody writes in it, and a new one in the same update. Were the text made with the
 * first letter, two who begin in a line together would each make one, and their letters would end up doubled and mixed.
 */
export function giveLinesText(doc: Doc): () => void {
  const fill = (types: Iterable<unknown>, origin: unknown) => {
    const lines = [...types].filter(isWithoutText)
    if (lines.length > 0) doc.transact(() => lines.forEach(line => line.insert(0, [new XmlText()])), origin)
  }
  const follow = (transaction: Transaction) => {
    if (!transaction.local) return
    const made = typesSince(doc, transaction.beforeState.get(doc.clientID) ?? 0)
    fill([...transaction.changed.keys(), ...made], transaction.origin)
  }
  fill(
    doc.getXmlFragment('default').createTreeWalker(() => true),
    'seed',
  )
  doc.on('beforeObserverCalls', follow)
  return () => doc.off('beforeObserverCalls', follow)
}

/** What this client has made since it had written so much. */
function typesSince(doc: Doc, clock: number): readonly unknown[] {
  const made = doc.store.clients.get(doc.clientID) ?? []
  return made
    .slice(made.findLastIndex(struct => struct.id.clock < clock) + 1)
    .map(struct => struct instanceof Item && struct.content instanceof ContentType && struct.content.type)
}

const isWithoutText = (type: unknown): type is XmlElement =>
  type instanceof XmlElement &&
  type.length === 0 &&
  type._item?.deleted === false &&
  schema.nodes[type.nodeName]?.isTextblock === true

export const contentOf = (text: string): JSONContent =>
  text.trim() ? { type: 'doc', content: markdown.parse(text).content?.flatMap(fitting) } : emptyDocument

const isBlock = ({ type = '' }: JSONContent) => schema.nodes[type]?.isBlock === true

/**
 * A node as documents can hold it. A line with a picture between its words would be removed from them, for everybody: so
 * these become lines of their own.
 */
function fitting(node: JSONContent): readonly JSONContent[] {
  const isLine = schema.nodes[node.type ?? '']?.inlineContent
  const parts = node.content?.flatMap(fitting) ?? []
  if (!parts.some(isBlock)) return [node]
  const lines: JSONContent[] = []
  let words: JSONContent[] = []
  const endLine = () => {
    const content = withoutEdges(words)
    if (content.length > 0) lines.push({ ...(isLine ? node : { type: 'paragraph' }), content })
    words = []
  }
  for (const part of parts) {
    if (!isBlock(part)) words.push(part)
    else {
      endLine()
      lines.push(part)
    }
  }
  endLine()
  if (isLine) return lines
  const isHeadless = node.type?.endsWith('Item') && lines[0]?.type !== 'paragraph'
  return [{ ...node, content: isHeadless ? [{ type: 'paragraph' }, ...lines] : lines }]
}

/** Blanks and line breaks beside a picture belong to neither line. */
function withoutEdges(words: readonly JSONContent[]): JSONContent[] {
  const isSeen = ({ text = '' }: JSONContent) => text.trim() !== ''
  const seen = words.slice(0, words.findLastIndex(isSeen) + 1).slice(Math.max(0, words.findIndex(isSeen)))
  return seen.map((part, index) => {
    const text = index === 0 ? part.text?.replace(/^[ \n]+/, '') : part.text
    return { ...part, text: index === seen.length - 1 ? text?.trimEnd() : text }
  })
}

/** Makes a shared document say something, and leaves alone what it says already. */
export function writeContent(doc: Doc, { content = [] }: JSONContent) {
  const stopGivingText = giveLinesText(doc)
  const before: JSONContent = yDocToProsemirrorJSON(doc, 'default')
  const next = schema.nodeFromJSON({ type: 'doc', content: keepBlocks(before.content ?? [], content) })
  updateYFragment(doc, doc.getXmlFragment('default'), next, { mapping: new Map(), isOMark: new Map() })
  stopGivingText()
}

/** Blocks of which Markdown says the same keep what it can't say, such as the blank or the line in which somebody goes on. */
function keepBlocks(before: readonly JSONContent[], next: readonly JSONContent[]): readonly JSONContent[] {
  const says = (block: JSONContent | undefined) => block && toMarkdown({ type: 'doc', content: [block] })
  const begin = before.findIndex(says)
  const end = before.findLastIndex(says) + 1
  const most = Math.min(end - begin, next.length)
  let [above, below] = [0, 0]
  while (above < most && says(before[begin + above]) === says(next[above])) above++
  while (above + below < most && says(before[end - below - 1]) === says(next[next.length - below - 1])) below++
  if (end === 0) return next
  const was = before.slice(begin + above, end - below)
  const changed = next.slice(above, next.length - below).map(block => {
    const isList = block.type?.endsWith('List') && was.length === 1 && was[0]?.type === block.type
    return isList ? { ...block, content: [...keepBlocks(was[0]?.content ?? [], block.content ?? [])] } : block
  })
  return [...before.slice(0, begin + above), ...changed, ...before.slice(end - below)]
}

/** Without a blank behind them, a last task and a last number would be words at the next reading. */
const EMPTY_ITEM = /(?<=(?:^|\n)[ >]*)(?:- \[[ x]\]|\d+\.)$/

/** What an editor shows, as Markdown. */
export const toMarkdown = (content: JSONContent): string =>
  markdown
    .serialize(content)
    .trimEnd()
    .replace(EMPTY_ITEM, '$& ')
    .replace(/^[ \t\n]+/, '') // not the wide blanks that begin a Chinese paragraph

/** What a shared document says, as Markdown. */
export const readMarkdown = (doc: Doc): string => toMarkdown(yDocToProsemirrorJSON(doc, 'default'))

/** The same Markdown in the editor's own form, in which two texts can be compared. */
export const normalMarkdown = (text: string): string => toMarkdown(contentOf(text))

/** Writes a text, or a first line for it, into an empty shared document. Two who do so at once end up with one copy. */
export function seedMarkdown(doc: Doc, text: string): void {
  const seed = new Doc()
  seed.clientID = numberOf(text)
  writeContent(seed, withLastLine(contentOf(text)))
  applyUpdate(doc, encodeStateAsUpdate(seed), 'seed')
  seed.destroy()
}

/** Below a mere title stands a line to go on in. */
const withLastLine = ({ content = [], ...doc }: JSONContent): JSONContent => ({
  ...doc,
  content: content.at(-1)?.type === 'heading' ? [...content, { type: 'paragraph' }] : content,
})

/** The same for the same text (FNV-1a): updates of one client that differ would never become one document. */
function numberOf(text: string): number {
  let hash = 0x811c9dc5
  for (const letter of text) hash = Math.imul(hash ^ (letter.codePointAt(0) ?? 0), 0x01000193)
  return hash >>> 0
}
