import { type Extensions, getSchema, type JSONContent } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import Paragraph from '@tiptap/extension-paragraph'
import { TableKit } from '@tiptap/extension-table'
import { MarkdownManager } from '@tiptap/markdown'
import StarterKit from '@tiptap/starter-kit'
import { updateYFragment } from '@tiptap/y-tiptap'
import { applyUpdate, Doc, encodeStateAsUpdate } from 'yjs'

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
  StarterKit.configure({ undoRedo: false, trailingNode: false, paragraph: false, link: { openOnClick: false } }),
  SafeParagraph,
  TableKit,
  Image,
  TaskList,
  TaskItem,
]

const schema = getSchema(documentExtensions)
const markdown = new MarkdownManager({ extensions: documentExtensions })

/** Makes a shared document say what a Markdown text says, and leaves alone what it says already. */
export function writeMarkdown(doc: Doc, text: string): void {
  const next = schema.nodeFromJSON(markdown.parse(text))
  updateYFragment(doc, doc.getXmlFragment('default'), next, { mapping: new Map(), isOMark: new Map() })
}

/** What an editor shows, as Markdown. */
export const toMarkdown = (content: JSONContent): string => markdown.serialize(content).trim()

/** The same Markdown in the editor's own form, in which two texts can be compared. */
export const normalMarkdown = (text: string): string => toMarkdown(markdown.parse(text))

/** Writes a text into an empty shared document. Two people who do so at once end up with one copy of it. */
export function seedMarkdown(doc: Doc, text: string): void {
  const seed = new Doc()
  seed.clientID = numberOf(text)
  writeMarkdown(seed, text)
  applyUpdate(doc, encodeStateAsUpdate(seed), 'seed')
  seed.destroy()
}

/** The same for the same text (FNV-1a): updates of one client that differ would never become one document. */
function numberOf(text: string): number {
  let hash = 0x811c9dc5
  for (const letter of text) hash = Math.imul(hash ^ (letter.codePointAt(0) ?? 0), 0x01000193)
  return hash >>> 0
}
