import { isRtl } from '#kit/core/input/page.ts'
import { caretAt } from '../editor-adapter.ts'
import { undoKey } from '../field-undo.ts'
import { hasCommandKey, isSubmitKey } from '../submit-key.ts'
import type { TokenInputApi } from './token-input-api.ts'
import { tokenAtOffset } from './token-value.ts'

/** The keys that mean something else in a token input than in the browser's own editor. */
export function onTokenInputKey(event: KeyboardEvent, editor: HTMLElement, api: TokenInputApi) {
  if (handle(event, editor, api)) event.preventDefault()
}

function handle(event: KeyboardEvent, editor: HTMLElement, { internal }: TokenInputApi): boolean {
  const { commits, isEditable, options, canSubmit, submit } = internal
  const hasCommand = hasCommandKey(event)
  const key = event.key.toLowerCase()
  const step = undoKey(event)
  if (step) {
    if (isEditable()) commits[step](event)
    return true
  }
  if (key === 'arrowleft' || key === 'arrowright') {
    if (hasCommand || event.altKey) return false
    return crossToken((key === 'arrowright') !== isRtl(editor) ? 1 : -1, event.shiftKey, internal)
  }
  // The value holds no formatting.
  if (hasCommand && ['b', 'i', 'u'].includes(key)) return true
  if (!isSubmitKey(event, options().submitShortcut ?? 'enter') || !canSubmit()) return false
  // The key may still be held that chose a suggestion.
  if (!event.repeat) submit(event)
  return true
}

/** Moves the caret, or the moving end of the selection, over a token in one step. */
function crossToken(step: 1 | -1, isSelecting: boolean, { view, commits }: TokenInputApi['internal']): boolean {
  const renderer = view.attached()?.renderer
  const selection = renderer?.selection()
  if (!renderer || !selection || (!isSelecting && selection.start !== selection.end)) return false
  const caret = isSelecting ? renderer.focusOffset() : selection.start
  if (!tokenAtOffset(commits.latest(), step > 0 ? caret : caret - 1)) return false
  if (isSelecting) renderer.extendTo(caret + step)
  else view.select(caretAt(caret + step))
  return true
}
