import { changeDetails, type ChangeDetails, createChange } from '#kit/core/state/change.ts'
import { type ChangeReason, eventSource } from '#kit/core/state/change-source.ts'
import { type ComponentContext, kind } from '#kit/core/declaring/declaration.ts'
import { instanceHooks } from '#kit/core/declaring/instance-hooks.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'
import { isAndroid } from '#kit/core/input/page.ts'

/** The options of the text field that filters a list. */
export const queryOptions = {
  query: 'string',
  defaultQuery: 'string',
  onQueryChange: kind<Lenient<[query: string, details: QueryDetails], void>>('callback'),
} as const
/** While an input method is composing, the text isn't what the person means yet. */
export type QueryDetails = ChangeDetails<{ readonly composing?: boolean }>
export type QueryState = {
  query: string
  /** What the list was filtered by when an input method began to compose. */
  composingFrom: string | null
}

const HANGUL = /[\u1100-\u11ff\u3130-\u318f\uac00-\ud7af]/

/** Takes what is typed into a list's field, and keeps the filter still while an input method is composing. */
export function createQueryInput(
  context: ComponentContext<typeof queryOptions, QueryState>,
  filterQuery: () => string,
) {
  const { id, store } = context
  const change = createChange(context)

  const typed = (text: string, event: Event): boolean => {
    const composing = isComposing(event)
    const { composingFrom } = store.get()
    if (composing !== (composingFrom !== null)) store.set({ composingFrom: composing ? filterQuery() : null })
    return change('query', text, { reason: 'input-change', event, composing })
  }
  return {
    typed,
    setQuery: (text: string, reason: ChangeReason, event?: Event) => change('query', text, { reason, event }),
    /** The text may be complete without a further change. */
    compositionEnd: (text: string, event: Event) => {
      if (text !== store.get().query) return void typed(text, event)
      store.set({ composingFrom: null })
      const reason = 'input-change'
      const details = changeDetails({ reason, event, composing: false }, eventSource(reason, event))
      context.options().onQueryChange?.(text, details)
      instanceHooks.change?.(id, 'query', text, details, text)
    },
  }
}

/** Keyboards of Android compose every word, and Korean is read as it is written. */
const isComposing = (event: Event): boolean =>
  event instanceof InputEvent && event.isComposing && !isAndroid() && !HANGUL.test(event.data ?? '')
