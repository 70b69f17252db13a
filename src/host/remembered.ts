import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { getPreferences, savePreferences, subscribePreferences } from './preferences/preferences.ts'

const SAVE_AFTER_MS = 600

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
  unsaved.set(keyOf(key), value)
  timer ??= setTimeout(flushRemembered, SAVE_AFTER_MS)
  changes.tell()
}

/** Hears of every change, also of those that other windows have saved. */
export const subscribeRemembered = changes.add
subscribePreferences(changes.tell)

/** Saves at once. Other windows' memories stay as they are. */
export function flushRemembered(): void {
  clearTimeout(timer)
  timer = undefined
  if (unsaved.size === 0) return
  const drafts = { ...getPreferences().drafts, ...Object.fromEntries(unsaved) }
  unsaved.clear()
  savePreferences({ drafts })
}

// The page may never come back.
window.addEventListener('pagehide', flushRemembered)
document.addEventListener('visibilitychange', () => document.hidden && flushRemembered())
