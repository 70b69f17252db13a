import { sameJson } from '#src/records/same-json.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { getHost } from '../host.ts'
import { getPreferences, savePreferences, subscribePreferences } from '../preferences/preferences.ts'

const SAVE_AFTER_MS = 600
/** By then the main process has saved the drafts that it was told. */
export const SAVED_AFTER_MS = 500
const PREFIX = 'unsaved-draft:'

const changes = createListeners()
/** What the windows have saved, as last seen. */
let stored = getPreferences().drafts
/** This window's newer texts; an empty one removes its draft. */
const unsaved = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** An unsent text; empty when there is none. */
export const getDraft = (key: string): string => draftUnder(keyOf(key))

/** By which the texts about something are kept, such as a channel's message and a new post in it. The newest come first. */
export function draftKeysAbout(id: string): readonly string[] {
  const own = keyOf('')
  const keys = new Set([...[...unsaved.keys()].reverse(), ...Object.keys(getPreferences().drafts)])
  return [...keys].filter(key => key.startsWith(own) && key.includes(id)).map(key => key.slice(own.length))
}

/** The draft as it would be there after a start, if this page ended now. */
export const getSavedDraft = (key: string): string => getPreferences().drafts[keyOf(key)] ?? ''

/** Keeps an unsent text over reloads and restarts, for the person who is signed in. */
export function setDraft(key: string, text: string): void {
  const draft = text.trim() ? text : ''
  if (draft === getDraft(key)) return
  unsaved.set(keyOf(key), draft)
  clearTimeout(timer)
  timer = setTimeout(flushDrafts, SAVE_AFTER_MS)
  changes.tell()
}

/** Hears of every change, also of those that other windows have saved. */
export const subscribeDrafts = changes.add

/** Saves at once. Other windows' drafts stay as they are. */
export function flushDrafts(): void {
  clearTimeout(timer)
  if (unsaved.size === 0) return
  const drafts = { ...getPreferences().drafts, ...Object.fromEntries(unsaved) }
  stored = Object.fromEntries(Object.entries(drafts).filter(([, text]) => text))
  if (getHost()) for (const [key, text] of unsaved) keepUntilSaved(PREFIX + key, text)
  unsaved.clear()
  savePreferences({ drafts: stored })
}

/** In the page's own storage: what a page that ends tells the main process may not arrive. */
function keepUntilSaved(key: string, text: string) {
  store(key, text)
  // Another window may have kept a newer one.
  setTimeout(() => readStored(key) === text && removeStored(key), SAVED_AFTER_MS)
}

/** Called once, when the page starts: saves what pages before it may have told the main process in vain. */
export function restoreDrafts(): void {
  const stop = subscribePreferences(() => {
    stop() // the saved ones are known
    for (const key of storedUnder(PREFIX)) unsaved.set(key, readStored(PREFIX + key) ?? '')
    flushDrafts()
  })
}

const draftUnder = (storedKey: string) => unsaved.get(storedKey) ?? getPreferences().drafts[storedKey] ?? ''

/** The computer may have several people. */
const keyOf = (key: string) => `${currentProfileId() ?? ''}:${key}`

subscribePreferences(() => {
  const { drafts } = getPreferences()
  if (sameJson(drafts, stored)) return
  stored = drafts
  changes.tell()
})

// The page may never come back.
window.addEventListener('pagehide', flushDrafts)
document.addEventListener('visibilitychange', () => document.hidden && flushDrafts())
