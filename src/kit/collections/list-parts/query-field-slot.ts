import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import type { QueryState } from './query-input.ts'

type QueryFieldApi = {
  readonly internal: {
    readonly typed: (text: string, event: Event) => unknown
    readonly compositionEnd: (text: string, event: Event) => unknown
    readonly activeDescendant: () => string | null
  }
}

/** The text field that filters a list and points at its highlighted item. */
export const queryFieldSlot = {
  role: 'combobox',
  focus: 'native',
  attrs: ({ query }, { id }) => ({
    id: `${id}-input`,
    type: 'text',
    value: query,
    autocomplete: 'off',
    autocapitalize: 'none',
    spellcheck: 'false',
    'aria-autocomplete': 'list',
  }),
  live: liveAttrs((_: QueryState, { api }: { readonly api: QueryFieldApi }) => ({
    'aria-activedescendant': api.internal.activeDescendant(),
  })),
  on: {
    input: (event, { el, api }) => {
      if (el instanceof HTMLInputElement) api.internal.typed(el.value, event)
    },
    compositionend: (event, { el, api }) => {
      if (el instanceof HTMLInputElement) api.internal.compositionEnd(el.value, event)
    },
  },
} satisfies SlotSpec<QueryState, QueryFieldApi>
