import { diffText, movedOffset } from '../diff-text.ts'
import { caretAt, type TextRange } from '../editor-adapter.ts'
import { undoInput } from '../field-undo.ts'
import type { EditGroups } from './edit-groups.ts'
import { rangeIn } from './editor-positions.ts'
import { deleteFrom } from './token-deletion.ts'
import type { TokenInputApi } from './token-input-api.ts'
import type { TokenRenderer } from './token-renderer.ts'
import {
  normalizeTokenValue,
  spliceTokenValue,
  type TokenInputValue,
  tokenPlainText,
  tokensIn,
  tokenValueLength,
} from './token-value.ts'

/** What the editor's event handlers work with. */
export type EditorTools = {
  readonly element: HTMLElement
  readonly renderer: TokenRenderer
  readonly api: TokenInputApi
  readonly groups: EditGroups
}

type Composed = { readonly value: TokenInputValue; readonly selection: TextRange | undefined }

/**
 * Before the browser edits. Plain typing and input methods are left to it and read back; every other edit is the kit's
 * own, so that no token is ever torn apart.
 */
export function onBeforeInput(event: InputEvent, tools: EditorTools) {
  const { element, renderer, api } = tools
  const { isEditable, view, commits } = api.internal
  const { inputType } = event
  if (!isEditable()) return event.preventDefault()
  const step = undoInput(event)
  if (step) {
    event.preventDefault()
    commits[step](event)
    return
  }
  if (inputType === 'insertCompositionText' || view.isComposing()) return
  const [target] = event.getTargetRanges()
  if (inputType === 'insertText' && target?.collapsed && !renderer.inHost(target.startContainer)) return
  const selection = renderer.selection()
  if (!selection) return

  if (inputType === 'insertText' || inputType === 'insertReplacementText') {
    event.preventDefault()
    const range = target ? rangeIn(element, target) : selection
    return insertText(event, range, event.data ?? event.dataTransfer?.getData('text/plain') ?? '', tools)
  }
  event.preventDefault()
  if (inputType === 'insertParagraph' || inputType === 'insertLineBreak') insertText(event, selection, '\n', tools)
  else if (inputType === 'insertFromYank') insertText(event, selection, event.data ?? '', tools)
  else if (inputType.startsWith('delete')) deleteFrom(selection, event, tools)
}

function insertText(event: InputEvent, range: TextRange, text: string, { api, groups }: EditorTools) {
  groups.beginText(text)
  const request = { reason: 'input-change', event, inputType: event.inputType, group: 'insert' } as const
  const value = spliceTokenValue(api.internal.commits.latest(), range, [text])
  groups.commit(value, { ...request, selection: caretAt(range.start + text.length) }, range.start)
}

/** Takes over what the browser has typed. */
export function onInput(event: InputEvent, tools: EditorTools) {
  const { isEditable, view } = tools.api.internal
  if (view.isComposing()) return
  if (!isEditable()) return view.draw()
  const { data, inputType } = event
  tools.groups.beginText(data ?? '')
  readBack(event, tools, { inputType, typed: data?.length ?? 0 })
}

/** Takes over what an input method has written into the text; `before` is what it began with. */
export function onCompositionEnd(event: CompositionEvent, tools: EditorTools, before: Composed) {
  const { groups, api } = tools
  const { isEditable, view, commits } = api.internal
  view.setComposing(false)
  // Browsers don't let an input method be refused before it writes.
  if (!isEditable()) return view.draw()
  groups.seal()
  const hasChanged = tokenPlainText(before.value) !== tokenPlainText(commits.latest())
  if (hasChanged) addComposed(event, tools, before.value)
  else readBack(event, tools, { before: before.selection })
  groups.seal()
}

/** The page has set another text meanwhile, which couldn't be drawn: only the new words go into that. */
function addComposed(event: Event, { renderer, api, groups }: EditorTools, before: TokenInputValue) {
  const { commits, view } = api.internal
  const old = tokenPlainText(before)
  const { range, inserted } = diffText(old, tokenPlainText(normalizeTokenValue(renderer.read())))
  const start = movedOffset(old, tokenPlainText(commits.latest()), range.start)
  const value = spliceTokenValue(commits.latest(), caretAt(start), [inserted])
  const selection = caretAt(start + inserted.length)
  if (!groups.commit(value, { reason: 'input-change', event, selection })) view.draw()
}

function readBack(
  event: Event,
  { renderer, api, groups }: EditorTools,
  how: { readonly inputType: string; readonly typed: number } | { readonly before: TextRange | undefined },
) {
  const { commits, view } = api.internal
  // Tokens may have changed or failed while an input method kept them from being drawn.
  const current = new Map(tokensIn(commits.latest()).map(token => [token.id, token]))
  const value = renderer.read().map(part => (typeof part === 'string' ? part : (current.get(part.id) ?? '')))
  const selection = renderer.selection() ?? caretAt(tokenValueLength(value))
  const request = { reason: 'input-change', event, selection } as const
  const isTaken =
    'typed' in how
      ? groups.commit(value, { ...request, inputType: how.inputType, group: 'insert' }, selection.end - how.typed)
      : groups.commit(value, { ...request, before: how.before })
  if (!isTaken) view.draw()
}
