import { createListeners } from '#src/lib/listeners.ts'
import { scrollToBox } from '#kit/behaviours/scroll-into-view.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { EditorEvent, TextRange } from '../editor-adapter.ts'
import type { TokenInputState } from './token-input-state.ts'
import type { TokenRenderer } from './token-renderer.ts'
import { sliceTokenValue, type TokenInputValue, tokensIn, tokenValueLength } from './token-value.ts'

type Attached = { readonly element: HTMLElement; readonly renderer: TokenRenderer }
export type TokenView = ReturnType<typeof createTokenView>

/** What a token input shows on the page: its editor, where the selection is, and who follows both. */
export function createTokenView(store: Store<TokenInputState>) {
  const { add: subscribe, tell: notify, count } = createListeners<[EditorEvent]>()
  let attached: Attached | undefined
  let isFocused = false
  let isComposing = false
  let selection: TextRange | undefined
  /** What the next drawing selects. */
  let planned: TextRange | undefined

  const setSelection = (range: TextRange | undefined) => {
    selection = range
    store.set({ selected: range ? selectedTokenIds(store.get().value, range) : '' })
    notify({ type: 'selection' })
  }
  const draw = () => {
    // A change of its text would end the input method's work; it is drawn when that is done.
    if (isComposing) return
    const { value } = store.get()
    attached?.renderer.render(value)
    const isEdited = planned !== undefined
    selection = clamp(planned ?? selection, tokenValueLength(value))
    planned = undefined
    if (!attached || !isFocused || !selection) return
    const { element, renderer } = attached
    const { end } = selection
    // Browsers keep the caret in view for their own edits only.
    if (renderer.select(selection) && isEdited) scrollToBox(element, () => renderer.rectAt(end))
  }

  return {
    attached: () => attached,
    attach: (next: Attached) => {
      attached = next
      draw()
      notify({ type: 'selection' })
    },
    detach: (previous: Attached) => {
      if (attached !== previous) return
      attached = undefined
      isFocused = false
      notify({ type: 'selection' })
    },
    draw,
    planSelection: (range: TextRange | undefined) => {
      planned = range
    },
    /** The last selection, also after the editor lost the focus. */
    selection: () => planned ?? selection,
    setSelection,
    select: (range: TextRange) => {
      selection = range
      if (isFocused) attached?.renderer.select(range)
    },
    isFocused: () => isFocused,
    setFocused: (focused: boolean) => {
      isFocused = focused
    },
    isComposing: () => isComposing,
    setComposing: (composing: boolean) => {
      if (composing === isComposing) return
      isComposing = composing
      notify({ type: composing ? 'compositionstart' : 'compositionend' })
    },
    notify,
    isFollowed: () => count() > 0,
    subscribe,
  }
}

/** The ids of the tokens inside the range, as one text. */
function selectedTokenIds(value: TokenInputValue, { start, end }: TextRange): string {
  if (start === end) return ''
  return tokensIn(sliceTokenValue(value, start, end))
    .map(({ id }) => id)
    .join(' ')
}

const clamp = (range: TextRange | undefined, length: number): TextRange | undefined =>
  range && { start: Math.min(range.start, length), end: Math.min(range.end, length) }
