import { type Extensions, getSchema, type JSONContent } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import Paragraph from '@tiptap/extension-paragraph'
import { TableKit } from '@tiptap/extension-table'
import { MarkdownManager } from '@tiptap/markdown'
import StarterKit from '@tiptap/starter-kit'
import { updateYFragment, yDocToProsemirrorJSON } from '@tiptap/y-tiptap'
import { applyUpdate, ContentType, Doc, encodeStateAsUpdate, Item, type Transaction, XmlElement, XmlText } from 'yjs'

// A paragraph that begins like a heading, a list, a quotation or a rule would be one at the next reading.
const SafeParagraph = Paragraph.extend({
  renderMarkdown(node, renderer, context) {
    const text = this.parent?.(node, renderer, context) ?? renderer.renderChildren(node.content ?? [])
    return text
      .replace(/^(\s*)(#{1,6}(?=\s|$)|[-+>](?=\s|$)|>|={3,}|-{3,})/gm, '$1\\$2')
      .replace(/^(\s*\d{1,9})([.)])(?=\s|$)/gm, '$1\\$2')
  },
})

/** What a live document can hold. The editor and the service must agree, else one removes what the other wrote. */
export const documentExtensions: Extensions = [
  StarterKit.configure({
    undoRedo: false,
    trailingNode: false,
    paragraph: false,
    link: { openOnClick: false },
    codeBlock: { enableTabIndentation: true, tabSize: 2 },
  }),
  SafeParagraph,
  TableKit,
  Image,
  TaskList,
  TaskItem,
]

const schema = getSchema(documentExtensions)
const emptyDocument = schema.topNodeType.createAndFill()?.toJSON()
const markdown = new MarkdownManager({ extensions: documentExtensions })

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

/** Makes a shared document say what a Markdown text says, and leaves alone what it says already. */
export const writeMarkdown = (doc: Doc, text: string): void => writeContent(doc, contentOf(text))

export const contentOf = (text: string): JSONContent => (text.trim() ? markdown.parse(text) : emptyDocument)

function writeContent(doc: Doc, content: JSONContent) {
  const stopGivingText = giveLinesText(doc)
  const next = schema.nodeFromJSON(content)
  updateYFragment(doc, doc.getXmlFragment('default'), next, { mapping: new Map(), isOMark: new Map() })
  stopGivingText()
}

/** What an editor shows, as Markdown. */
export const toMarkdown = (content: JSONContent): string => markdown.serialize(content).trim()

/** What a shared document says, as Markdown. */
export const readMarkdown = (doc: Doc): string => toMarkdown(yDocToProsemirrorJSON(doc, 'default'))

/** The same Markdown in the editor's own form, in which two texts can be compared. */
export const normalMarkdown = (text: string): string => toMarkdown(markdown.parse(text))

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
