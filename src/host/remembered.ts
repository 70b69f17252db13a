import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { getPreferences, savePreferences, subscribePreferences } from './preferences/preferences.ts'

const SAVE_AFTER_MS = 600

const changes = createListeners()
/** This window's newer memories; an empty one is to go. */
const unsaved = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** The computer may have several people. The key of a project's location names its viewer already. */
const keyOf = (key: string) => (key.startsWith('project-location:') ? key : `${currentProfileId() ?? ''}#${key}`)

/** What the application remembers for a person and nobody wrote as a text, such as open tabs; empty when it doesn't. */
export const getRemembered = (key: string): string =>
  unsaved.get(keyOf(key)) ?? getPreferences().drafts[keyOf(key)] ?? ''

/** Outlasts the page and the application. White space alone is nothing to remember. */
export function remember(key: string, value: string): void {
  const kept = value.trim() ? value : ''
  if (kept === getRemembered(key)) return
  unsaved.set(keyOf(key), kept)
  clearTimeout(timer)
  timer = setTimeout(flushDrafts, SAVE_AFTER_MS)
  changes.tell()
}

/** Hears of every change, also of those that other windows have saved. */
export const subscribeRemembered = changes.add
subscribePreferences(changes.tell)

/** Saves at once. Other windows' memories stay as they are, and texts are stored with every letter. */
export function flushDrafts(): void {
  clearTimeout(timer)
  if (unsaved.size === 0) return
  const drafts = Object.entries({ ...getPreferences().drafts, ...Object.fromEntries(unsaved) })
  unsaved.clear()
  savePreferences({ drafts: Object.fromEntries(drafts.filter(([, value]) => value)) })
}

// The page may never come back.
window.addEventListener('pagehide', flushDrafts)
document.addEventListener('visibilitychange', () => document.hidden && flushDrafts())
