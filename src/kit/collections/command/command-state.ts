import { enumOption } from '#kit/behaviours/enum-option.ts'
import type { FieldName } from '#kit/behaviours/field-name.ts'
import type { ListFilter } from '#kit/behaviours/filter-items.ts'
import { emptyListing, type Listing } from '#kit/behaviours/list-listing.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { type ComponentContext, kind, type OptionParser, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'
import { isApple } from '#kit/core/input/page.ts'
import type { ListAnnouncement } from '../list-parts/announce-results.ts'
import type { ListStatus } from '../list-parts/load-more.ts'
import { queryOptions, type QueryState } from '../list-parts/query-input.ts'
import type { CommandData } from './command-data.ts'

const parseFilter: OptionParser<ListFilter | undefined> = enumOption(['contains', 'startsWith', 'fuzzy'], 'fuzzy')

export const commandOptions = {
  /** The highlighted item. */
  value: kind<string | null>('string'),
  defaultValue: kind<string | null>('string'),
  onValueChange:
    kind<Lenient<[value: string | null, details: ChangeDetails<{ readonly index: number }>], void>>('callback'),
  ...queryOptions,
  /** The values of the items whose pages are open, from the outermost on. */
  pages: kind<readonly string[]>('list'),
  defaultPages: kind<readonly string[]>('list'),
  onPagesChange: 'callback',
  /** An item without a page of its own was chosen; it is pending until a promise that this gives settles. */
  onAction: kind<(value: string, details: { readonly event: Event }) => unknown>('action'),
  pendingAnnouncement: 'string',
  items: kind<CommandData>('value'),
  /** Shown in place of the items while no query is typed. */
  emptyItems: kind<CommandData>('value'),
  /** With "fuzzy", as when left out, and with a function the best matches come first. */
  filter: parseFilter,
  autoHighlight: 'boolean',
  loop: 'boolean',
  status: kind<ListStatus>('string'),
  onLoadMore: kind<() => void>('callback'),
  announcement: kind<ListAnnouncement>('value'),
  controller: kind<object>('value'),
} as const
export type CommandOptions = OptionValues<typeof commandOptions>
export type CommandContext = ComponentContext<typeof commandOptions, CommandState>

export type CommandState = QueryState & {
  value: string | null
  /** Follows `value`. */
  highlighted: string | null
  pages: readonly string[]
  /** What was typed on each page before the next one was opened. */
  queries: readonly string[]
  items: CommandData | undefined
  emptyItems: CommandData | undefined
  status: ListStatus
  /** Values of items that are still at it. */
  pending: readonly string[]
  /** What an item failed with when it ran last. */
  error: { readonly key: string; readonly reason: unknown } | null
  apple: boolean
  /** Rises when item parts came or went. */
  mounts: number
  /** The list had time to render its items. */
  settled: boolean
  /** Whether there is a list part; null until the parts have bound. */
  listed: boolean | null
  groupLabels: readonly string[]
  fieldName: FieldName | null
  listing: Listing
}

export function startCommand(given: CommandOptions): CommandState {
  const value = given.value ?? given.defaultValue ?? null
  return {
    value,
    highlighted: value,
    query: given.query ?? given.defaultQuery ?? '',
    composingFrom: null,
    pages: given.pages ?? given.defaultPages ?? [],
    queries: [],
    items: given.items,
    emptyItems: given.emptyItems,
    status: given.status ?? 'idle',
    pending: [],
    error: null,
    apple: isApple(),
    mounts: 0,
    settled: false,
    listed: null,
    groupLabels: [],
    fieldName: null,
    listing: emptyListing,
  }
}

export const syncCommand = ({
  items,
  emptyItems,
  status = 'idle',
  value,
  query,
  pages,
}: CommandOptions): Partial<CommandState> => ({
  items,
  emptyItems,
  status,
  ...(value !== undefined && { value }),
  ...(query !== undefined && { query }),
  ...(pages !== undefined && { pages }),
})

/** What filters the list: not yet what an input method is composing. */
export const filterQueryOf = ({ composingFrom, query }: QueryState): string => composingFrom ?? query
