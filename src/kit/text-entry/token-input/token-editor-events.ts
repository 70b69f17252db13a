import { caretAt } from '../editor-adapter.ts'
import { createEditGroups } from './edit-groups.ts'
import { isWritable } from './editor-positions.ts'
import type { TokenInputApi } from './token-input-api.ts'
import { lineAround } from './text-steps.ts'
import type { TokenRenderer } from './token-renderer.ts'
import { createTokenTransfer } from './token-transfer.ts'
import { onBeforeInput, onCompositionEnd, onInput } from './token-typing.ts'
import { tokenPlainText } from './token-value.ts'

/** Lets the person edit the value in the element; the result stops that. */
export function attachTokenEditor(element: HTMLElement, renderer: TokenRenderer, api: TokenInputApi): () => void {
  const { view, commits } = api.internal
  const { ownerDocument: document } = element
  const tools = { element, renderer, api, groups: createEditGroups(commits) }
  const transfer = createTokenTransfer(tools)
  const controller = new AbortController()
  const { signal } = controller
  const on = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => element.addEventListener(type, listener, { signal })

  /** What the editor showed when an input method began. */
  let composedIn = { value: commits.latest(), selection: view.selection() }
  const noteSelection = () => view.setSelection(renderer.selection())
  const focus = () => {
    view.setFocused(true)
    // Browsers put the caret before the text when the focus comes by a key.
    const last = view.selection()
    if (last) renderer.select(last)
    noteSelection()
  }

  /** The third press takes the line; browsers would stop at its first token. */
  const selectLine = (event: MouseEvent) => {
    const range = renderer.selection()
    if (event.button !== 0 || event.detail !== 3 || !range) return
    event.preventDefault()
    renderer.select(lineAround(tokenPlainText(commits.latest()), range))
  }

  on('beforeinput', event => onBeforeInput(event, tools))
  on('input', event => event instanceof InputEvent && onInput(event, tools))
  on('compositionstart', () => {
    composedIn = { value: commits.latest(), selection: view.selection() }
    view.setComposing(true)
  })
  on('compositionend', event => onCompositionEnd(event, tools, composedIn))
  on('copy', transfer.copy)
  on('cut', transfer.cut)
  on('paste', transfer.paste)
  on('dragstart', transfer.dragstart)
  on('dragend', transfer.dragend)
  on('drop', transfer.drop)
  on('mousedown', selectLine)
  on('focus', focus)
  on('blur', () => {
    view.setComposing(false)
    view.setFocused(false)
    view.notify({ type: 'selection' })
  })
  document.addEventListener(
    'selectionchange',
    () => {
      const selection = document.getSelection()
      // A press on a selected token leaves no selection at all.
      const lost = selection?.rangeCount === 0 && view.isFocused() ? view.selection() : undefined
      if (lost) return renderer.select(caretAt(lost.end))
      if (!selection || !element.contains(selection.anchorNode)) return
      const range = renderer.selection()
      if (range && !view.isComposing() && !isWritable(element, selection)) renderer.select(range)
      view.setSelection(range)
    },
    { signal },
  )
  if (document.activeElement === element) focus()
  return () => controller.abort()
}
