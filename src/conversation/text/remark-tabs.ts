import type { Root } from 'mdast'
import type { CompileContext, Extension, Token } from 'mdast-util-from-markdown'
import { replaceTexts } from './replace-texts.ts'

type Renderer = { readonly data: () => { fromMarkdownExtensions?: (Extension | Extension[])[] } }

/** Keeps tabs, each of which would read as one blank: what was copied from a spreadsheet would change its column. */
export function remarkTabs(this: Renderer) {
  this.data().fromMarkdownExtensions?.push({ enter: { linePrefix: keepFirstCells } })
  return (tree: Root) =>
    replaceTexts(tree, /\t+/g, ([value]) => ({
      type: 'emphasis',
      // After a line break the first text of an element would lose them.
      children: ['', value].map(text => ({ type: 'text', value: text })),
      data: { hName: 'span', hProperties: { 'data-tab': '' } },
    }))
}

/** Markdown drops what a line of a paragraph begins with: the first cells of a row, if they are empty. */
function keepFirstCells(this: CompileContext, token: Token): void {
  if (this.stack.at(-1)?.type !== 'paragraph' || !this.sliceSerialize(token).includes('\t')) return
  this.config.enter.data?.call(this, token)
  this.config.exit.data?.call(this, token)
}
