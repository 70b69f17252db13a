import { visibleText } from '#kit/behaviours/visible-text.ts'
import { announce } from '#kit/collections/announcer.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { deepEqualValues } from '#kit/core/state/equality.ts'
import type { Store } from '#kit/core/state/store.ts'
import { createDraftCommit } from '#kit/editing/draft-commit.ts'
import { type ItemLists, moveKeyInLists, placeOf, rebasedPlace } from './item-lists.ts'
import { reorderAnnouncement, reorderEvent, type ReorderEvent } from './reorder-announcement.ts'
import type { ReorderDraft, ReorderOptions } from './reorder-options.ts'

export type ReorderState<Key extends string, DraftKey extends string> = { readonly [key in Key]: ItemLists } & {
  readonly [key in DraftKey]: ReorderDraft | null
}
type Edit = {
  draft(): ReorderDraft | null
  value(): ItemLists
  setDraft(next: ReorderDraft | null): void
  focusLater(key: string): void
  drop(reason: ChangeReason, event?: Event): void
  cancel(refocus?: boolean): void
}
type Cause = { readonly reason: ChangeReason; readonly event?: Event; readonly index?: number }

/** Moves one item at a time as a draft, and speaks every step. */
export function createItemMove<Key extends string, DraftKey extends string>(
  store: Store<ReorderState<Key, DraftKey>>,
  options: ReorderOptions<Key, DraftKey>,
  items: ReadonlyMap<string, HTMLElement>,
) {
  const { message = reorderAnnouncement, listLabel } = options
  const label = (key: string): string => {
    const element = items.get(key)
    return options.label?.(key) ?? ((element && visibleText(element)) || key)
  }
  const say = (type: ReorderEvent['type'], key: string, lists: ItemLists) =>
    announce(message(reorderEvent(type, key, lists, { label, listLabel })), { priority: 'assertive' })

  const mayMove = (key: string, from: string | undefined, to: string) =>
    from === to || (options.accepts?.(key, to) ?? true)
  const commit = (lists: ItemLists, key: string, from: string, cause: Cause): boolean => {
    const place = placeOf(lists, key)
    return place !== undefined && options.set(lists, { key, from, to: place.list, index: place.index, ...cause })
  }

  const edit: Edit = createDraftCommit({
    store,
    draft: options.draft,
    value: options.key,
    shown: listsOf,
    same: deepEqualValues,
    rebase: (draft, value, hasMoved) => {
      const { key } = draft
      const from = placeOf(value, key)?.list
      if (from === undefined) return null
      if (!hasMoved) return { ...draft, from, lists: value }
      const place = rebasedPlace(draft.lists, value, key)
      if (!place || !mayMove(key, from, place.list)) return null
      return { ...draft, from, lists: moveKeyInLists(value, key, place.list, place.index) }
    },
    commit: ({ lists, key, from }, cause) => commit(lists, key, from, cause),
    say: (type, { key }, lists) => say(type, key, lists),
    element: key => items.get(key),
  })

  /** The list that the item can be picked up from. */
  const source = (key: string): string | undefined =>
    edit.draft() || options.disabled?.(key) ? undefined : placeOf(edit.value(), key)?.list

  return {
    ...edit,
    canGrab: (key: string) => source(key) !== undefined,
    grab: (key: string, pointer: boolean): boolean => {
      const from = source(key)
      if (from === undefined) return false
      const lists = edit.value()
      edit.setDraft({ key, from, lists, pointer })
      say('grab', key, lists)
      return true
    },
    moveTo: (list: string, index: number): boolean => {
      const draft = edit.draft()
      if (!draft || !mayMove(draft.key, placeOf(draft.lists, draft.key)?.list, list)) return false
      const lists = moveKeyInLists(draft.lists, draft.key, list, index)
      if (deepEqualValues(lists, draft.lists)) return false
      edit.setDraft({ ...draft, lists })
      say('move', draft.key, lists)
      if (!draft.pointer) edit.focusLater(draft.key)
      return true
    },
    /** Moves without a draft. */
    move: (key: string, list: string, index: number): boolean => {
      const value = edit.value()
      const from = placeOf(value, key)?.list
      if (from === undefined || !mayMove(key, from, list)) return false
      const lists = moveKeyInLists(value, key, list, index)
      if (deepEqualValues(lists, value) || !commit(lists, key, from, { reason: 'imperative', index })) return false
      say('drop', key, lists)
      return true
    },
  }
}
export type ItemMove = ReturnType<typeof createItemMove>

/** A list may have any id, but none is a text. */
const listsOf = (source: ReorderDraft | ItemLists): ItemLists => (isDraft(source) ? source.lists : source)
const isDraft = (source: ReorderDraft | ItemLists): source is ReorderDraft => typeof source.key === 'string'
