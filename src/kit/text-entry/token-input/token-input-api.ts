import { tell } from '#kit/collections/announcer.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { caretAt, type EditorAdapter, type TextRange } from '../editor-adapter.ts'
import { describeToken } from './describe-token.ts'
import { createTokenCommits, type TokenInputContext } from './token-commits.ts'
import { createTokenInsertion } from './token-insertion.ts'
import { isEditable, normalFormOf } from './token-input-state.ts'
import { serializeTokens, type TokenCodec, tokenCodec } from './token-text.ts'
import {
  assertTokenValue,
  type NewToken,
  sameTokenValue,
  type Token,
  type TokenContent,
  tokenPlainText,
  tokensToText,
  tokenValueLength,
} from './token-value.ts'
import { createTokenView } from './token-view.ts'

export type TokenInputApi = ReturnType<typeof createTokenInputApi>

export function createTokenInputApi(context: TokenInputContext) {
  const { store } = context
  const describe = (token: Token) => context.options().getTokenDescription?.(token) ?? describeToken(token)
  const view = createTokenView(store)
  const commits = createTokenCommits(context, view, token => tell(`Removed ${describe(token)} ${token.label}`))
  const { commit, latest } = commits
  const codec = () => context.options().codec ?? tokenCodec
  const insertion = createTokenInsertion({ commits, view, describe })

  const setValue = (value: readonly (string | NewToken)[], { reason = 'imperative', event }: ChangeCause = {}) => {
    assertTokenValue(value)
    const next = normalFormOf(value)
    if (sameTokenValue(next, latest())) return false
    const selection = commits.refusedSelection(next) ?? caretAt(tokenValueLength(next))
    // Another text takes the place of the old one, such as an empty one once that is sent.
    return commit(next, { reason, event, selection, spoken: false })
  }
  const clear = ({ reason = 'imperative', event }: ChangeCause = {}) =>
    commit([], { reason, event, selection: caretAt(0) })

  const findForm = (): HTMLFormElement | null => {
    const editor = context.element('editor')
    const { form } = store.get()
    if (!form) return editor?.closest('form') ?? null
    const owner = (editor?.getRootNode() as Partial<Document> | undefined)?.getElementById?.(form)
    return owner instanceof HTMLFormElement ? owner : null
  }
  const submit = (event?: Event) => {
    const { onSubmit } = context.options()
    if (onSubmit) onSubmit(latest(), { event })
    else findForm()?.requestSubmit()
  }

  const end = () => caretAt(tokenValueLength(latest()))
  const insert = (
    content: TokenContent,
    { at = 'caret', resolve, reason = 'imperative', event }: InsertRequest = {},
  ): boolean => {
    const parts = listOf(content)
    assertTokenValue(parts)
    const range = typeof at === 'object' ? at : (at === 'caret' && view.selection()) || end()
    return insertion.insert(range, parts, { reason, event, resolve })
  }
  /** "caret" goes back to what was selected last. */
  const focus = ({ at = 'end' }: { readonly at?: 'start' | 'end' | 'caret' } = {}) => {
    const last = view.selection()
    context.element('editor')?.focus({ preventScroll: true })
    view.select(at === 'start' ? caretAt(0) : at === 'caret' && last ? last : end())
  }

  const editor: EditorAdapter = {
    get element() {
      return view.attached()?.element
    },
    textBefore: count => {
      const caret = editor.selection()?.end
      if (caret === undefined) return undefined
      const offset = Math.max(0, caret - count)
      return { text: tokenPlainText(latest()).slice(offset, caret), offset }
    },
    selection: () => (view.isFocused() ? view.selection() : undefined),
    rectAt: offset => view.attached()?.renderer.rectAt(offset),
    replace: (range, content, { pending } = {}) =>
      insertion.insert(range, listOf(content), { reason: 'item-press', resolve: pending }) ||
      tokenPlainText(latest()).slice(range.start, range.end) === content,
    subscribe: view.subscribe,
    get composing() {
      return view.isComposing()
    },
    tokens: true,
    submit,
  }

  return {
    id: context.id,
    editor,
    getValue: latest,
    setValue,
    /** The value as token text, as forms and the clipboard get it. */
    getText: (given: TokenCodec = codec()) => serializeTokens(latest(), given),
    getLabel: () => tokensToText(latest()),
    insert,
    updateToken: insertion.updateToken,
    removeToken: (id: string, { reason = 'imperative', event }: ChangeCause = {}) =>
      insertion.remove(id, { reason, event }),
    undo: () => commits.undo(),
    redo: () => commits.redo(),
    canUndo: commits.canUndo,
    canRedo: commits.canRedo,
    clear,
    focus,
    internal: {
      options: () => context.options(),
      isEditable: () => isEditable(store.get()),
      codec,
      describe,
      commits,
      view,
      submit,
      canSubmit: () => context.options().onSubmit !== undefined || findForm() !== null,
      reset: () => {
        const { value, defaultValue } = context.options()
        if (value && !defaultValue) return
        commit(store.get().initial, { reason: 'reset', selection: caretAt(0) })
      },
    },
  }
}

type InsertRequest = ChangeCause & {
  /** "caret" replaces what was selected last. */
  readonly at?: 'caret' | 'end' | TextRange
  readonly resolve?: PromiseLike<unknown>
}

const listOf = (content: TokenContent): readonly (string | NewToken)[] =>
  typeof content === 'string' || 'label' in content ? [content] : content
