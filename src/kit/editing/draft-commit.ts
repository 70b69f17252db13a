import { focusCandidates } from '#kit/behaviours/focusables.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { deriveFromState } from '#kit/core/declaring/derive.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'
import { afterValueChange, focusSoon } from './draft-timing.ts'

/** A move in progress. */
export type Draft = {
  /** The item that it moves. */
  readonly key: string
  /** Whether a pointer drags it. */
  readonly pointer?: boolean
}
type DraftOf<S, Key extends keyof S> = NonNullable<S[Key]>

export type DraftCommitOptions<S extends object, DraftKey extends keyof S, ValueKey extends keyof S, Shown> = {
  readonly store: Store<S>
  /** The state keys of the draft and of the committed value. */
  readonly draft: DraftKey
  readonly value: ValueKey
  /** What is displayed of either. */
  readonly shown: (source: DraftOf<S, DraftKey> | S[ValueKey]) => Shown
  readonly same: (a: Shown, b: Shown) => boolean
  /** Fits the draft to a value that changed meanwhile; null gives it up. */
  readonly rebase: (draft: DraftOf<S, DraftKey>, value: S[ValueKey], moved: boolean) => DraftOf<S, DraftKey> | null
  /** False when the change was refused. */
  readonly commit: (
    draft: DraftOf<S, DraftKey>,
    details: { readonly reason: ChangeReason; readonly event?: Event },
  ) => boolean
  /** Tells the person how the move ended. */
  readonly say: (type: 'cancel' | 'drop', draft: DraftOf<S, DraftKey>, shown: Shown) => void
  readonly element: (key: string) => HTMLElement | undefined
}

/** Shows an edit as a draft over a committed value, until it is committed or called off. */
export function createDraftCommit<
  S extends { readonly [key in DraftKey]: Draft | null },
  DraftKey extends string,
  ValueKey extends keyof S,
  Shown,
>(options: DraftCommitOptions<S, DraftKey, ValueKey, Shown>) {
  type D = DraftOf<S, DraftKey>
  const { store, draft: draftKey, value: valueKey, shown, same, rebase, commit, say, element } = options
  /** After a drop the draft may stay displayed for a moment. */
  let isActive = false
  let hasMoved = false
  /** Which of the item's focusable elements had the focus. */
  let focusIndex = -1

  const draft = (): D | null => store.get()[draftKey] ?? null
  const value = (): S[ValueKey] => store.get()[valueKey]
  const stateWith = (next: D | null) => ({ [draftKey]: next }) as Partial<S>
  const clear = () => store.set(stateWith(null))

  deriveFromState(options, [draftKey], state => {
    const current = state[draftKey]
    if (!isActive || !current) return undefined
    const next = rebase(current, state[valueKey], hasMoved)
    return next && same(shown(next), shown(current)) ? undefined : stateWith(next)
  })

  /** A change whose callback throws is refused, or the draft would stay for ever. */
  const isAccepted: typeof commit = (dropped, details) => {
    try {
      return commit(dropped, details)
    } catch (error) {
      reportError(error)
      return false
    }
  }
  const focusLater = (key: string) => {
    const current = focusedIndexIn(element(key))
    const index = current >= 0 ? current : focusIndex
    focusSoon(() => {
      const item = element(key)
      return item && (focusCandidates(item)[index] ?? item)
    })
  }

  return {
    draft,
    value,
    setDraft: (next: D | null) => {
      const previous = isActive ? draft() : null
      if (next && !previous) focusIndex = focusedIndexIn(element(next.key))
      hasMoved = next !== null && previous !== null
      isActive = next !== null
      store.set(stateWith(next))
    },
    focusLater,
    drop: (reason: ChangeReason, event?: Event) => {
      const dropped = draft()
      if (!isActive || !dropped) return
      isActive = false
      const committed = value()
      const isChanged = !same(shown(dropped), shown(committed))
      if (isChanged && !isAccepted(dropped, { reason, event })) {
        clear()
        say('cancel', dropped, shown(committed))
      } else {
        say('drop', dropped, shown(dropped))
        const clearDropped = () => {
          if (!isActive && draft()?.key === dropped.key) clear()
        }
        // Until the new value is there the page would fall back to the old one.
        if (isChanged) afterValueChange(store, value, committed, clearDropped)
        else clear()
      }
      if (!dropped.pointer) focusLater(dropped.key)
    },
    cancel: (refocus = true) => {
      const cancelled = draft()
      if (!isActive || !cancelled) return
      isActive = false
      clear()
      say('cancel', cancelled, shown(value()))
      if (refocus && !cancelled.pointer) focusLater(cancelled.key)
    },
  }
}

function focusedIndexIn(item: HTMLElement | undefined): number {
  const focused = item && deepActiveElement(item.ownerDocument)
  return item && focused ? focusCandidates(item).findIndex(element => element === focused) : -1
}
