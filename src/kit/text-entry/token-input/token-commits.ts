import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { diffText, movedOffset } from '../diff-text.ts'
import type { TextRange } from '../editor-adapter.ts'
import { createUndoHistory } from '../undo-history.ts'
import { noteNormalForm, type tokenInputOptions, type TokenInputState } from './token-input-state.ts'
import {
  type NewToken,
  normalizeTokenValue,
  removedTokens,
  sameTokenValue,
  type Token,
  type TokenInputValue,
  tokenPlainText,
} from './token-value.ts'
import type { TokenView } from './token-view.ts'

export type TokenInputContext = ComponentContext<typeof tokenInputOptions, TokenInputState>
export type CommitRequest = {
  readonly reason: ChangeReason
  readonly event?: Event
  readonly inputType?: string
  /** What was selected before the edit, if the browser has moved that by itself. */
  readonly before?: TextRange
  /** What is selected after the edit. */
  readonly selection?: TextRange
  /** Quick edits of one group are undone together. */
  readonly group?: string
  /** Whether the edit can be undone. */
  readonly record?: boolean
  /** Whether screen readers hear of removed tokens. */
  readonly spoken?: boolean
}
type Version = { readonly value: TokenInputValue; readonly selection?: TextRange }
export type TokenCommits = ReturnType<typeof createTokenCommits>

/** Reasons that stand for what the person does to the text itself. */
const BY_USER: ReadonlySet<ChangeReason> = new Set<ChangeReason>(['input-change', 'paste', 'drop', 'cut'])

/** Takes edits: the page hears of each first, the history keeps it, and the editor shows what the page makes of it. */
export function createTokenCommits(context: TokenInputContext, view: TokenView, onRemoved: (token: Token) => void) {
  const { store } = context
  const change = createChange(context)
  /** Ahead of the state until a page that controls the value has passed it back. */
  let latest = store.get().value
  /** An edit that the page refused; it may still set the value itself. */
  let refused: Version | undefined
  /** An edit that a page that controls the value has yet to answer. */
  let unanswered: TokenInputValue | undefined
  const history = createUndoHistory<Version>({ value: latest }, () => context.options().history)
  /** What the history got last. */
  let recorded: Version | undefined

  const record = (version: Version, group?: string) => {
    recorded = version
    history.record(version, { group })
  }
  /** What was selected in the old text, in the one that the page made of it. */
  const movedSelection = (previous: TokenInputValue, next: TokenInputValue): TextRange | undefined => {
    const selection = view.selection()
    const move = (offset: number) => movedOffset(tokenPlainText(previous), tokenPlainText(next), offset)
    return selection && { start: move(selection.start), end: move(selection.end) }
  }
  const refuse = (version: Version, back: Version) => {
    refused = version
    latest = back.value
    view.planSelection(back.selection)
    view.draw()
  }
  const commit = (content: readonly (string | NewToken)[], request: CommitRequest): boolean => {
    const { reason, event, inputType, selection, group } = request
    const next = noteNormalForm(normalizeTokenValue(content))
    const previous = latest
    if (sameTokenValue(next, previous)) {
      if (selection) view.select(selection)
      return false
    }
    const removed = removedTokens(previous, next)
    const before = { value: latest, selection: request.before ?? view.selection() }
    const version = { value: next, selection }
    latest = next
    refused = undefined
    view.planSelection(selection)
    const isTaken = change('value', next, { reason, event, inputType, removed })
    // The page may have answered with a value of its own.
    if (latest !== next) return isTaken
    if (!isTaken) {
      refuse(version, before)
      return false
    }
    if (request.record !== false) record(version, group)
    if (view.isFollowed()) {
      const edit = diffText(tokenPlainText(previous), tokenPlainText(next))
      view.notify({ type: 'input', ...edit, user: BY_USER.has(reason) })
    }
    if (request.spoken !== false) removed.forEach(onRemoved)
    if (context.options().value) {
      unanswered = next
      setTimeout(() => {
        const { value } = store.get()
        if (latest !== next || sameTokenValue(value, next)) return
        const back = { ...before, value }
        if (version === recorded) history.replace(back)
        refuse(version, back)
      })
    }
    return true
  }

  const stop = store.subscribe((_liveOnly, _quiet, changed) => {
    if (!changed.includes('value')) return
    const { value } = store.get()
    store.set({ empty: value.length === 0 })
    if (!sameTokenValue(value, latest)) {
      const late = refused && sameTokenValue(value, refused.value) ? refused : undefined
      const isAnswer = unanswered === latest
      const version = late ?? { value, selection: isAnswer ? movedSelection(latest, value) : undefined }
      view.planSelection(version.selection)
      // What the page made of an edit is undone with it.
      if (isAnswer || (late && late === recorded)) history.replace(version)
      else record(version)
      latest = value
    }
    unanswered = undefined
    view.draw()
  })
  context.onDestroy(stop)

  const travel = (step: 'undo' | 'redo', event?: Event): boolean => {
    let version = history[step]()
    // An edit that the page ignored left a step without a change.
    while (version && sameTokenValue(version.value, latest)) version = history[step]()
    if (!version) return false
    const isTaken = commit(version.value, { reason: step, event, selection: version.selection, record: false })
    // What the page refused is still to be undone.
    if (!sameTokenValue(latest, version.value)) history[step === 'undo' ? 'redo' : 'undo']()
    return isTaken
  }
  return {
    commit,
    latest: () => latest,
    /** Where the caret stood after an edit of exactly this value that the page refused. */
    refusedSelection: (value: TokenInputValue) =>
      refused && sameTokenValue(value, refused.value) ? refused.selection : undefined,
    undo: (event?: Event) => travel('undo', event),
    redo: (event?: Event) => travel('redo', event),
    canUndo: history.canUndo,
    canRedo: history.canRedo,
    seal: history.seal,
    /** Rewrites the past, so that undoing brings nothing outdated back. */
    rewrite: (edit: (value: TokenInputValue) => TokenInputValue) =>
      history.map(({ value, selection }) => ({ value: edit(value), selection })),
  }
}
