import type { Lenient } from '#kit/core/declaring/lenient.ts'
import type { LiveAttributes } from '#kit/core/parts/live-attributes.ts'
import type { Attributes, AttrView, Part, PartProps } from '#kit/core/parts/part.ts'
import { type PartSelects, subscribeEntry } from '#kit/core/state/selections.ts'
import type { StoreListener } from '#kit/core/state/store.ts'
import { optionId } from './list-item.ts'

// Lists have thousands of items: these do without the bookkeeping that parts in general need.

function subscribe({ store, key }: Part, listener: StoreListener): () => void {
  const stopHighlight = subscribeEntry(store, 'highlighted', key, listener)
  const stopListing = subscribeEntry(store, 'listing', key, listener)
  return () => {
    stopHighlight()
    stopListing()
  }
}

/**
 * Lets an item look at its own entries of the state alone: what else it shows it asks the list, which changes the
 * item's code in the listing when that becomes different.
 */
export const itemSelects: PartSelects<'highlighted' | 'listing'> = {
  keys: ['highlighted', 'listing'],
  selection: ({ key }) => [
    ['highlighted', [key]],
    ['listing', [key]],
  ],
  selectionSignature: ({ key }) => key,
  subscribe,
}

/** The same for the mark of selected items. */
export const indicatorSelects: PartSelects<'listing'> = {
  keys: ['listing'],
  selection: ({ props }) => [['listing', [props.item]]],
  selectionSignature: (part, props = part.props) => String(props.item),
  subscribe: (part, listener, props = part.props) => subscribeEntry(part.store, 'listing', props.item, listener),
}

/** Keeps an item's id and the given attributes on its element, without rendering it. */
export function liveItem<S extends object, Props extends PartProps, Api>(
  read: Lenient<[state: S, view: AttrView<Props, Api>], Attributes>,
): LiveAttributes<S, Props, Api> {
  const readPart: Lenient<[state: object, view: AttrView], Attributes> = read
  return {
    read,
    attach: (part, element) => {
      const write = () => {
        const attributes = readPart(part.store.get(), part)
        for (const name in attributes) {
          const value = attributes[name] ?? null
          if (element.getAttribute(name) === value) continue
          if (value === null) element.removeAttribute(name)
          else element.setAttribute(name, value)
        }
      }
      const isNamedByPage = element.id && !element.id.startsWith(optionId(part.id, ''))
      if (!isNamedByPage) element.id = optionId(part.id, part.key)
      write()
      return subscribe(part, write)
    },
  }
}
