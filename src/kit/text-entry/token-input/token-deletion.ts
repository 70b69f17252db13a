import { tell } from '#kit/collections/announcer.ts'
import { caretAt, type TextRange } from '../editor-adapter.ts'
import { deleteExtent, deleteStep } from './text-steps.ts'
import type { EditorTools } from './token-typing.ts'
import { spliceTokenValue, type Token, tokenAtOffset, tokenPlainText } from './token-value.ts'

/** Deletes the selection, or what the browser's kind of deletion reaches from the caret. */
export function deleteFrom({ start, end }: TextRange, event: InputEvent, tools: EditorTools) {
  const { api, groups } = tools
  const { inputType } = event
  const { latest } = api.internal.commits
  const remove = (range: TextRange, group?: 'delete') =>
    groups.commit(
      spliceTokenValue(latest(), range, []),
      {
        reason: inputType === 'deleteByCut' ? 'cut' : 'input-change',
        event,
        inputType,
        group,
        selection: caretAt(range.start),
      },
      group && start,
    )
  if (start !== end) return remove({ start, end })

  const offset = deleteStep(inputType) < 0 ? start - 1 : start
  const token = /^delete(Content|Word)/.test(inputType) ? tokenAtOffset(latest(), offset) : undefined
  if (token) return deleteToken(token, offset, event, tools)
  const far = deleteExtent(tokenPlainText(latest()), start, inputType)
  if (far !== start) remove({ start: Math.min(far, start), end: Math.max(far, start) }, 'delete')
}

function deleteToken(token: Token, offset: number, event: InputEvent, { api, groups }: EditorTools) {
  const { options, view, commits, describe } = api.internal
  const mode = options().tokenDeletion
  const range = { start: offset, end: offset + 1 }
  if (mode === 'select') {
    view.select(range)
    return tell(`${token.label}, ${describe(token)}, selected. Press Backspace again to remove it`)
  }
  const text = mode === 'revert' ? triggerOf(token) + token.label : ''
  groups.commit(spliceTokenValue(commits.latest(), range, [text]), {
    reason: 'input-change',
    event,
    inputType: event.inputType,
    selection: caretAt(offset + text.length),
  })
}

/** What was typed to bring up the token's menu. */
function triggerOf({ data }: Token): string {
  const isRecord = typeof data === 'object' && data !== null && 'trigger' in data
  return isRecord && typeof data.trigger === 'string' ? data.trigger : ''
}
