import { caretAt, type TextRange } from '../editor-adapter.ts'
import { readTokens, writeTokens } from './token-clipboard.ts'
import type { TokenRenderer } from './token-renderer.ts'
import type { EditorTools } from './token-typing.ts'
import { spliceTokenValue, type TokenInputValue, tokenValueLength } from './token-value.ts'

/** Copying, pasting and dragging, in place of what browsers do with the editor's markup. */
export function createTokenTransfer({ element, renderer, api, groups }: EditorTools) {
  const { commits, isEditable } = api.internal
  /** What is being dragged out of this editor. */
  let dragged: TextRange | undefined

  const selected = () => {
    const range = renderer.selection()
    return range && range.start !== range.end ? range : undefined
  }
  const insert = (value: TokenInputValue, range: TextRange, content: TokenInputValue, event: Event) => {
    const selection = caretAt(range.start + tokenValueLength(content))
    groups.commit(spliceTokenValue(value, range, content), {
      reason: event.type === 'drop' ? 'drop' : 'paste',
      event,
      selection,
    })
  }

  return {
    copy: (event: ClipboardEvent) => {
      const range = selected()
      if (!range || !event.clipboardData) return
      event.preventDefault()
      writeTokens(event.clipboardData, range, api)
    },
    cut: (event: ClipboardEvent) => {
      const range = selected()
      if (!range || !event.clipboardData) return
      event.preventDefault()
      if (!isEditable()) return
      writeTokens(event.clipboardData, range, api)
      const value = spliceTokenValue(commits.latest(), range, [])
      groups.commit(value, { reason: 'cut', event, selection: caretAt(range.start) })
    },
    paste: (event: ClipboardEvent) => {
      event.preventDefault()
      const range = renderer.selection()
      const content = readTokens(event.clipboardData, api)
      if (isEditable() && range && content) insert(commits.latest(), range, content, event)
    },
    dragstart: (event: DragEvent) => {
      dragged = selected()
      if (dragged && event.dataTransfer) writeTokens(event.dataTransfer, dragged, api)
    },
    dragend: () => {
      dragged = undefined
    },
    drop: (event: DragEvent) => {
      event.preventDefault()
      const content = readTokens(event.dataTransfer, api)
      if (!isEditable() || !content) return
      const value = commits.latest()
      const offset = dropOffset(element, renderer, event) ?? tokenValueLength(value)
      const source = event.ctrlKey || event.altKey ? undefined : dragged
      if (!source) return insert(value, caretAt(offset), content, event)
      if (source.start < offset && offset < source.end) return
      const length = source.end - source.start
      insert(
        spliceTokenValue(value, source, []),
        caretAt(offset < source.end ? offset : offset - length),
        content,
        event,
      )
    },
  }
}

function dropOffset(editor: HTMLElement, renderer: TokenRenderer, { clientX, clientY }: DragEvent): number | undefined {
  const { ownerDocument: document } = editor
  const position = document.caretPositionFromPoint?.(clientX, clientY)
  const range = position ? undefined : document.caretRangeFromPoint?.(clientX, clientY)
  const node = position?.offsetNode ?? range?.startContainer
  if (!node || !editor.contains(node)) return undefined
  return renderer.offsetAt(node, position?.offset ?? range?.startOffset ?? 0)
}
