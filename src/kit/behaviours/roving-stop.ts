import type { OrderedRegistry } from '#kit/core/parts/ordered-registry.ts'
import type { Store } from '#kit/core/state/store.ts'
import { hasFocus } from './focus-request.ts'
import type { RovingItem, RovingOptions, RovingPart, Stops } from './roving-options.ts'

export type RovingStop<P extends RovingPart> = {
  readonly key: () => string | null
  /** Whether the item that had the focus last stays the tab stop. */
  readonly remembers: () => boolean
  readonly set: (key: string) => void
  /** Sets it until the result puts the remembered key back. */
  readonly lend: (key: string) => () => void
  readonly choose: (isPreferred: (part: P) => boolean) => RovingItem<P> | undefined
  readonly check: () => void
  /** The items that can have the focus, in the order of the document. */
  readonly items: () => readonly RovingItem<P>[]
  readonly item: (key: string | null) => RovingItem<P> | undefined
  readonly end: () => void
}

/** Knows which item of a group is its tab stop, and keeps it in the state. */
export function createRovingStop<Key extends string, P extends RovingPart>(
  store: Store<Stops<Key>>,
  options: Pick<RovingOptions<Key, P, never>, 'key' | 'remember' | 'focusable' | 'disabled' | 'preferred'>,
  registry: OrderedRegistry<RovingItem<P>>,
  /** The state changed, and with it perhaps what is disabled or preferred. */
  onChange: () => void,
): RovingStop<P> {
  let remembered: string | null = null
  let isWriting = false

  const remembers = () => options.remember ?? true
  const isFocusable = ({ part }: RovingItem<P>) => options.focusable?.(part) ?? true
  const items = () => registry.list().filter(isFocusable)
  const itemOf = (key: string | null) => {
    const item = key === null ? undefined : registry.get(key)
    return item && item.el.isConnected && isFocusable(item) ? item : undefined
  }
  const write = (key: string | null) => {
    const partial: Partial<Stops<Key>> = {}
    partial[options.key] = key
    isWriting = true
    try {
      store.set(partial)
    } finally {
      isWriting = false
    }
  }
  const set = (key: string) => {
    if (remembers()) remembered = key
    write(key)
  }
  const choose = (isPreferred: (part: P) => boolean) => {
    const candidates = items()
    const current = remembers() ? itemOf(remembered) : candidates.find(({ el }) => hasFocus(el))
    if (current) return current
    const enabled = candidates.filter(({ part }) => !options.disabled?.(part))
    return enabled.find(({ part }) => isPreferred(part)) ?? enabled[0] ?? candidates[0]
  }

  const end = store.subscribe((_liveOnly, _quiet, changed) => {
    if (!changed.includes(options.key)) onChange()
    else if (!isWriting && store.get()[options.key] === null) remembered = null
  })
  return {
    key: () => store.get()[options.key],
    remembers,
    set,
    lend: key => {
      const previous = remembered
      set(key)
      return () => {
        if (remembered === key) remembered = previous
      }
    },
    choose,
    check: () => {
      if (registry.size() > 0) write(choose(part => options.preferred?.(part) ?? false)?.key ?? null)
    },
    items,
    item: itemOf,
    end,
  }
}
