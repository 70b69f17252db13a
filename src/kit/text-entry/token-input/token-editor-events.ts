import { createEditGroups } from './edit-groups.ts'
import type { TokenInputApi } from './token-input-api.ts'
import type { TokenRenderer } from './token-renderer.ts'
import { createTokenTransfer } from './token-transfer.ts'
import { onBeforeInput, onCompositionEnd, onInput } from './token-typing.ts'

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

  const noteSelection = () => view.setSelection(renderer.selection())
  const focus = () => {
    view.setFocused(true)
    noteSelection()
  }

  on('beforeinput', event => onBeforeInput(event, tools))
  on('input', event => event instanceof InputEvent && onInput(event, tools))
  on('compositionstart', () => view.setComposing(true))
  on('compositionend', event => onCompositionEnd(event, tools))
  on('copy', transfer.copy)
  on('cut', transfer.cut)
  on('paste', transfer.paste)
  on('dragstart', transfer.dragstart)
  on('dragend', transfer.dragend)
  on('drop', transfer.drop)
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
      if (!selection || !element.contains(selection.anchorNode)) return
      const range = renderer.selection()
      // The browser never rests inside a token.
      if (range && (renderer.inHost(selection.anchorNode) || renderer.inHost(selection.focusNode)))
        renderer.select(range)
      view.setSelection(range)
    },
    { signal },
  )
  if (document.activeElement === element) focus()
  return () => controller.abort()
}
