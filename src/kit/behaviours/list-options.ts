import type { Store } from '#kit/core/state/store.ts'
import type { ListFilter } from './filter-items.ts'
import type { ListData, ListItem } from './list-data.ts'
import type { ListEntry } from './list-entry.ts'

/** What a list reads of its component, each time anew: what can change is given as a getter. */
export type ListOptions<Item extends ListItem = ListItem> = {
  readonly store: Store<{ highlighted: string | null }>
  /** "real": the highlighted item has the focus. "virtual": the focus stays where it is, as in a text field. */
  readonly focus: 'real' | 'virtual'
  /** Whether the list is open; only then does it move the focus. */
  readonly active: boolean
  /** Left out when the items exist only as rendered parts. */
  readonly items?: ListData<Item>
  /** Shown in place of `items` while `showEmpty`, which by default is while no query is typed. */
  readonly emptyItems?: ListData<Item>
  readonly showEmpty?: boolean
  readonly query?: string
  readonly filter?: ListFilter
  /** Whether the best matches come first. */
  readonly rank?: boolean
  /** Whether single steps go round the ends. */
  readonly loop?: boolean
  readonly skipDisabled?: boolean
  /** Scrolls to keep items in view, and takes the focus of one that goes. */
  readonly container?: HTMLElement
  readonly keepInView?: boolean
  toKey?(value: unknown): string
  /** Entries that can be highlighted, but not chosen or found by typing. */
  blocked?(entry: ListEntry): boolean
  onHighlight?(key: string | null, index: number, event?: Event): void
  onLastReached?(): void
  /** An item part came or went. */
  onRegister?(key: string): void
}
