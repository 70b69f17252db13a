import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { isGroup, isSeparator, itemOf, type ListData, type ListItem } from './list-data.ts'
import { visibleText } from './visible-text.ts'

/** An item as keys and typing reach it. What can change on the page is read anew each time. */
export type ListEntry = {
  readonly key: string
  readonly value: unknown
  readonly label: string
  readonly keywords?: readonly string[]
  readonly disabled: boolean
  readonly group?: string
  /** Filtering never hides it, and typing, counting and selections pass it over. */
  readonly pinned: boolean
}

/** What a rendered item tells of itself. */
export type ItemMeta = {
  readonly value?: unknown
  /** What the element shows, when left out. */
  readonly label?: string
  readonly keywords?: readonly string[]
  readonly disabled?: boolean
  readonly group?: string
  readonly pinned?: boolean
  /** There when the part shows its position and the size of the list. */
  readonly index?: number
}

/** The items of a data list, with groups opened and separators left out. */
export function flattenItems(
  data: ListData,
  toKey: (value: unknown) => string = keyOfValue,
  isPartDisabled: (key: string) => boolean = () => false,
): readonly ListEntry[] {
  const entries: ListEntry[] = []
  const add = (item: string | ListItem, group?: string) => {
    entries.push(new DataEntry(itemOf(item), toKey, isPartDisabled, group))
  }
  data.forEach((entry, position) => {
    if (isGroup(entry)) for (const item of entry.items) add(item, `group-${position}`)
    else if (!isSeparator(entry)) add(entry)
  })
  return entries
}

class DataEntry implements ListEntry {
  readonly key: string
  readonly value: unknown
  readonly label: string
  readonly keywords: readonly string[] | undefined
  readonly group: string | undefined
  readonly pinned = false
  readonly #isDisabled: boolean
  readonly #isPartDisabled: (key: string) => boolean

  constructor(
    { value, label, keywords, disabled = false }: ListItem,
    toKey: (value: unknown) => string,
    isPartDisabled: (key: string) => boolean,
    group: string | undefined,
  ) {
    this.key = toKey(value)
    this.value = value
    this.label = label
    this.keywords = keywords
    this.group = group
    this.#isDisabled = disabled
    this.#isPartDisabled = isPartDisabled
  }

  /** A rendered item may be disabled although its data isn't. */
  get disabled() {
    return this.#isDisabled || this.#isPartDisabled(this.key)
  }
}

/** An item that is rendered as a part. */
export class RenderedItem implements ListEntry {
  readonly key: string
  readonly el: HTMLElement
  readonly meta: () => ItemMeta

  constructor(key: string, el: HTMLElement, meta: () => ItemMeta) {
    this.key = key
    this.el = el
    this.meta = meta
  }

  get value() {
    return this.meta().value
  }
  get label() {
    return this.meta().label ?? visibleText(this.el)
  }
  get keywords() {
    return this.meta().keywords
  }
  get disabled() {
    return this.meta().disabled ?? false
  }
  get group() {
    return this.meta().group
  }
  get pinned() {
    return this.meta().pinned ?? false
  }
}
