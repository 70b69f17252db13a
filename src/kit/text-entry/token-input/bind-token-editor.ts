import type { Store } from '#kit/core/state/store.ts'
import { caretAt } from '../editor-adapter.ts'
import { attachTokenEditor } from './token-editor-events.ts'
import type { TokenInputApi } from './token-input-api.ts'
import type { TokenInputState } from './token-input-state.ts'
import { createTokenRenderer, injectEditorStyle } from './token-renderer.ts'
import { type TokenInputValue, tokenValueLength } from './token-value.ts'

/** Draws the value into the element and lets the person edit it there. */
export function bindTokenEditor(element: HTMLElement, api: TokenInputApi, store: Store<TokenInputState>): () => void {
  const { view, commits, describe } = api.internal
  injectEditorStyle(element.ownerDocument)
  const renderer = createTokenRenderer(element, {
    describe,
    customContent: () => store.get().custom,
    onHosts: () => store.set({ hosts: store.get().hosts + 1 }),
  })
  const typed = renderer.typedBeforeBind(store.get().value)
  const attached = { element, renderer }
  view.attach(attached)
  const takeTyped = (value: TokenInputValue) =>
    commits.commit(value, { reason: 'input-change', selection: caretAt(tokenValueLength(value)) })
  const timer = typed && setTimeout(takeTyped, 0, typed)

  const stops = [
    attachTokenEditor(element, renderer, api),
    store.subscribe((_liveOnly, _quiet, changed) => {
      if (changed.includes('selected')) renderer.markSelected(store.get().selected.split(' '))
      if (changed.includes('custom')) renderer.showLabels()
    }),
  ]
  return () => {
    clearTimeout(timer)
    stops.forEach(stop => stop())
    view.detach(attached)
    renderer.destroy()
  }
}
