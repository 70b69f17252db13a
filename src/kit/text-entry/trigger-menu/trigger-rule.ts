import type { ListFilter } from '#kit/behaviours/filter-items.ts'
import type { ListData, ListItem } from '#kit/behaviours/list-data.ts'
import type { SearchLoad } from '#kit/behaviours/paged-search.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import type { TokenContent } from '../token-input/token-value.ts'

/** What opens suggestions in a text, such as "@" for people, and what becomes of the chosen one. */
export type TriggerRule = {
  readonly char: string
  /** Where the trigger may stand; at the start of a word when left out. */
  readonly boundary?: TriggerBoundary
  readonly items?: TriggerSource
  /** How data is filtered; a function filters by itself. */
  readonly filter?: ListFilter
  /** The longest query, 50 when left out. */
  readonly maxLength?: number
  /** What each character of the query must match. */
  readonly pattern?: RegExp
  /** Whether the query may have spaces between words, or the most words that it may have. */
  readonly spaces?: boolean | number
  /** The type of the inserted token, "mention" when left out. */
  readonly type?: string
  /** What to insert for an item; nothing means the usual. */
  readonly insert?: (
    item: TriggerItem,
    choice: { readonly match: TriggerMatch; readonly arguments: ArgumentValues },
  ) => TokenContent | undefined
}
export type TriggerBoundary = 'word' | 'line' | 'start' | 'anywhere'
export type TriggerData = ListData<TriggerItem>
export type TriggerSource = TriggerData | SearchLoad<TriggerData[number]>

export type TriggerItem = ListItem & {
  /** What is asked for after the item was chosen, such as the parameters of a command. */
  readonly arguments?: readonly TriggerArgument[]
  /** After the insertion the menu closes, stays for another item, or submits the text. */
  readonly after?: 'compose' | 'continue' | 'submit'
  readonly onSelect?: SelectTrigger
}
export type TriggerArgument = {
  readonly name: string
  /** Shown while it is asked for; the name in angle brackets when left out. */
  readonly hint?: string
  /** Left out for free text. */
  readonly items?: TriggerSource
  readonly required?: boolean
  /** When false, only a suggestion is taken. */
  readonly allowCustomValue?: boolean
}
export type ArgumentValues = { readonly [name: string]: string }

/** A trigger in the text, and what was typed after it. */
export type TriggerMatch = {
  readonly trigger: string
  readonly start: number
  readonly end: number
  readonly query: string
}

export type SelectTrigger = (value: unknown, details: TriggerSelectDetails) => unknown
export type TriggerSelectDetails = ChangeDetails<{
  readonly trigger: string
  readonly match: TriggerMatch
  readonly item: TriggerItem
  readonly arguments: ArgumentValues
  /** Writes this over the trigger's text in place of the usual. */
  readonly insert: (content: TokenContent) => void
  /** The inserted token stays pending until the promise settles. */
  readonly waitUntil: (pending: PromiseLike<unknown>) => void
  readonly preventDefault: () => void
  readonly defaultPrevented: boolean
}>
