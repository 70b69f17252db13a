import { flushEntries, keptEntries, subscribeEntries } from './drafts/kept-entries.ts'

const memories = keptEntries('memory', key => key)

/** What the application remembers for a person and nobody wrote as a text, such as open tabs; empty when it doesn't. */
export const getRemembered = (key: string): string => memories.get(key)

/** Outlasts the page and the application. */
export const remember = (key: string, value: string): void => memories.set(key, value)

/** Hears of every change, also of those that other windows have saved. */
export const subscribeRemembered = subscribeEntries

/** Saves at once. */
export const flushRemembered = flushEntries
