import { type PartSelects, subscribeEntry } from '#kit/core/selections.ts'

const KEYS = ['highlighted', 'listing'] as const

/**
 * Lets an item look at its own entries of the state alone: what else it shows it asks the list, which changes the
 * item's code in the listing when that becomes different.
 */
export const itemSelects: PartSelects<(typeof KEYS)[number]> = {
  keys: KEYS,
  selection: ({ key }) => KEYS.map(name => [name, [key]]),
  selectionSignature: ({ key }) => key,
  subscribe: ({ store, key }, listener) => {
    const stops = KEYS.map(name => subscribeEntry(store, name, key, listener))
    return () => stops.forEach(stop => stop())
  },
}
