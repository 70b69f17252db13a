import { sameJson } from '#src/records/same-json.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { getHost } from '../host.ts'
import { getPreferences, savePreferences, subscribePreferences } from '../preferences/preferences.ts'

const SAVE_AFTER_MS = 600
/** By then the main process has saved what it was told. */
export const SAVED_AFTER_MS = 500
const PREFIX = 'unsaved-draft:'

const changes = createListeners()
/** What the windows have saved, as last seen. */
let stored = getPreferences().drafts
/** This window's newer entries; an empty one is to go. */
const unsaved = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** Told apart by what stands between a person and a key. */
const marks = { text: ':', memory: '#' }

/**
 * One person's entries of a kind. They outlast the page and the application. `formerKey` gives the key under which an
 * earlier version kept the same one, as a text.
 */
export function keptEntries(kind: keyof typeof marks, formerKey: (key: string) => string) {
  /** The computer may have several people. */
  const keyOf = (key: string, person = currentProfileId(), mark = marks[kind]) => `${person ?? ''}${mark}${key}`
  const formerOf = (key: string, person?: string) => keyOf(formerKey(key), person, marks.text)
  const get = (key: string, person?: string) => entryUnder(keyOf(key, person)) || entryUnder(formerOf(key, person))
  return {
    /** Empty when there is none. */
    get,
    set(key: string, value: string, person?: string): void {
      if (value === get(key, person)) return
      if (entryUnder(formerOf(key, person))) unsaved.set(formerOf(key, person), '')
      unsaved.set(keyOf(key, person), value)
      clearTimeout(timer)
      timer = setTimeout(flushEntries, SAVE_AFTER_MS)
      changes.tell()
    },
    /** What was begun last comes first. */
    keys(): readonly string[] {
      const start = keyOf('')
      const all = new Set([...Object.keys(getPreferences().drafts), ...unsaved.keys()].reverse())
      return [...all].filter(key => key.startsWith(start) && entryUnder(key)).map(key => key.slice(start.length))
    },
    /** The entry as it would be there after a start, if this page ended now. */
    saved: (key: string): string => getPreferences().drafts[keyOf(key)] ?? '',
  }
}

const entryUnder = (storedKey: string) => unsaved.get(storedKey) ?? getPreferences().drafts[storedKey] ?? ''

/** Hears of every change, also of those that other windows have saved. */
export const subscribeEntries = changes.add

/** Saves at once. Other windows' entries stay as they are. */
export function flushEntries(): void {
  clearTimeout(timer)
  if (unsaved.size === 0) return
  const entries = { ...getPreferences().drafts, ...Object.fromEntries(unsaved) }
  stored = Object.fromEntries(Object.entries(entries).filter(([, value]) => value))
  if (getHost()) for (const [key, value] of unsaved) keepUntilSaved(PREFIX + key, value)
  unsaved.clear()
  savePreferences({ drafts: stored })
}

/** In the page's own storage: what a page that ends tells the main process may not arrive. */
function keepUntilSaved(key: string, value: string) {
  store(key, value)
  // Another window may have kept a newer one.
  setTimeout(() => readStored(key) === value && removeStored(key), SAVED_AFTER_MS)
}

/** Called once, when the page starts: saves what pages before it may have told the main process in vain. */
export function restoreEntries(): void {
  const stop = subscribePreferences(() => {
    stop() // the saved ones are known
    for (const key of storedUnder(PREFIX)) unsaved.set(key, readStored(PREFIX + key) ?? '')
    flushEntries()
  })
}

subscribePreferences(() => {
  const { drafts } = getPreferences()
  if (sameJson(drafts, stored)) return
  stored = drafts
  changes.tell()
})

// The page may never come back.
window.addEventListener('pagehide', flushEntries)
document.addEventListener('visibilitychange', () => document.hidden && flushEntries())
