import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import { getHost } from './host.ts'
import { getPreferences, savePreferences, subscribePreferences } from './preferences/preferences.ts'

const SAVE_AFTER_MS = 600
/** When all this was saved last, here and in the page's own storage. */
const SAVED_AT = 'saved-at'
const storedAt = Number(readStored(SAVED_AT))
/** Begins the keys of what the page's own storage has, too. */
const COPY = '#'

const changes = createListeners()
/** This window's newer memories; an empty one is to go. */
const unsaved = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** The computer may have several people. */
const keyOf = (key: string, mark = '#') => `${currentProfileId() ?? ''}${mark}${key}`

/** What the application remembers for a person and nobody wrote as a text, such as open tabs; empty when it doesn't. */
export function getRemembered(key: string): string {
  const { drafts } = getPreferences()
  return unsaved.get(keyOf(key)) ?? drafts[keyOf(key)] ?? drafts[keyOf(key, ':')] ?? '' // the last as once kept
}

/** Outlasts the page and the application. */
export function remember(key: string, value: string): void {
  if (value === getRemembered(key)) return
  saveSoon(keyOf(key), value)
  changes.tell()
}

function saveSoon(key: string, value: string) {
  unsaved.set(key, value)
  timer ??= setTimeout(flushRemembered, SAVE_AFTER_MS)
}

/** Copies what the page's own storage has under a key, whoever it belongs to. */
export function copyToHost(key: string, text: string): void {
  if (getHost()) saveSoon(COPY + key, text)
}

/** What was copied from under keys that begin so, when the page's own storage is behind: the application was killed. */
export function getNewerCopies(prefix: string): (readonly [key: string, text: string])[] | undefined {
  const { drafts } = getPreferences()
  if (!getHost() || !(Number(drafts[SAVED_AT]) > storedAt)) return undefined
  const copies = Object.entries(drafts).filter(([key]) => key.startsWith(COPY + prefix))
  return copies.map(([key, text]) => [key.slice(COPY.length + prefix.length), text])
}

/** Hears of every change, also of those that other windows have saved. */
export const subscribeRemembered = changes.add
subscribePreferences(changes.tell)

/** Saves at once. Other windows' memories stay as they are. */
export function flushRemembered(): void {
  clearTimeout(timer)
  timer = undefined
  if (unsaved.size === 0) return
  const at = String(Date.now())
  const saved = { ...getPreferences().drafts, ...Object.fromEntries(unsaved), [SAVED_AT]: at }
  unsaved.clear()
  const isThere = ([key, value]: [string, string]) => value !== '' || !key.startsWith(COPY)
  savePreferences({ drafts: Object.fromEntries(Object.entries(saved).filter(isThere)) })
  store(SAVED_AT, at)
}

// The page may never come back.
window.addEventListener('pagehide', flushRemembered)
document.addEventListener('visibilitychange', () => document.hidden && flushRemembered())
