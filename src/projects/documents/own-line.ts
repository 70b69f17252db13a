import { Extension } from '@tiptap/core'
import { type EditorState, Plugin, PluginKey, TextSelection } from '@tiptap/pm/state'
import { ySyncPluginKey } from '@tiptap/y-tiptap'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'

/** True while the words that the cursor stood behind are gone: somebody has brought back an earlier text, say. */
const key = new PluginKey<boolean>('ownLine')

const LAST_CHARS = 8

/** Tells whoever is writing that their text was replaced, and has them go on in a line of their own. */
export const ownLine = Extension.create({
  name: 'ownLine',
  addProseMirrorPlugins: () => [
    new Plugin<boolean>({
      key,
      state: {
        init: () => false,
        apply(transaction, isLost, before, after) {
          const { isChangeOrigin = false, isUndoRedoOperation = false } = transaction.getMeta(ySyncPluginKey) ?? {}
          if (isChangeOrigin && !isUndoRedoOperation)
            return isLost || !isStillThere(wordsBeforeCursor(before), wordsBeforeCursor(after))
          return isLost && !transaction.docChanged && after.selection.eq(before.selection)
        },
      },
      view: () => ({
        update(view, before) {
          if (key.getState(before) || !key.getState(view.state) || !view.hasFocus()) return
          defaultToaster.error('Somebody else replaced the text that you were writing. You find yours in History.')
        },
      }),
      props: {
        handleTextInput(view, _from, _to, text) {
          const { state } = view
          const { paragraph } = state.schema.nodes
          const { $from } = state.selection
          // A selected picture stands in no line.
          if (!key.getState(state) || !paragraph || $from.depth === 0) return false
          const end = $from.after(1)
          const tr = state.tr.insert(end, paragraph.create(null, state.schema.text(text)))
          view.dispatch(tr.setSelection(TextSelection.create(tr.doc, end + 1 + text.length)).scrollIntoView())
          return true
        },
      },
    }),
  ],
})

const wordsBeforeCursor = ({ selection: { $from } }: EditorState) => $from.parent.textBetween(0, $from.parentOffset)

/** Others may correct a word in the same line, but not take away the last ones. */
function isStillThere(before: string, after: string): boolean {
  const isSame = (index: number) => before.at(index) === after.at(index)
  const most = Math.min(before.length, after.length)
  let start = 0
  while (start < most && isSame(start)) start++
  let end = 0
  while (end < most - start && isSame(-1 - end)) end++
  const last = Math.min(before.length, LAST_CHARS)
  const gone = before.length - end - Math.max(start, before.length - last)
  return gone * 2 <= last
}
