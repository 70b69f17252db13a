import { getSchema } from '@tiptap/core'
import { MarkdownManager } from '@tiptap/markdown'
import StarterKit from '@tiptap/starter-kit'
import { updateYFragment } from '@tiptap/y-tiptap'
import type { Doc } from 'yjs'

// The editor's own.
const extensions = [StarterKit]
const schema = getSchema(extensions)
const markdown = new MarkdownManager({ extensions })

/** Makes a shared document say what a Markdown text says, and leaves alone what it says already. */
export function writeMarkdown(doc: Doc, text: string) {
  const next = schema.nodeFromJSON(markdown.parse(text))
  updateYFragment(doc, doc.getXmlFragment('default'), next, { mapping: new Map(), isOMark: new Map() })
}
