import { sameJson } from '#src/records/same-json.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { getPreferences, savePreferences, subscribePreferences } from '../preferences/preferences.ts'

const SAVE_AFTER_MS = 600
/** Stands between the key of a draft and that of the message that it has become. */
const SENT = '\n'

const changes = createListeners()
/** What the windows have saved, as last seen. */
let stored = getPreferences().drafts
/** This window's newer texts; an empty one removes its draft. */
const unsaved = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** An unsent text; empty when there is none. */
export const getDraft = (key: string): string => draftUnder(keyOf(key))

/** Keeps an unsent text over reloads and restarts, for the person who is signed in. */
export function setDraft(key: string, text: string): void {
  const draft = text.trim() ? text : ''
  if (draft === getDraft(key)) return
  unsaved.set(keyOf(key), draft)
  clearTimeout(timer)
  timer = setTimeout(flushDrafts, SAVE_AFTER_MS)
  changes.tell()
}

/** What has become of a draft that was sent. */
export type SentDraft = { readonly messageKey: string; readonly stored: Promise<unknown> }

/** Keeps a text that leaves its field for the next start, until its message is stored. */
export function keepUntilStored(key: string, text: string, { messageKey, stored }: SentDraft): void {
  const sentKey = keyOf(key) + SENT + messageKey
  unsaved.set(sentKey, text)
  void stored.then(() => {
    unsaved.set(sentKey, '')
    flushDrafts()
  })
}

/** Lets go of the kept texts whose messages are stored. Those whose messages were lost are drafts again. */
export function settleSentDrafts(fateOf: (messageKey: string) => 'storing' | 'stored' | 'lost'): void {
  const settled = Object.entries(getPreferences().drafts).flatMap(([sentKey, text]) => {
    const [draftKey = '', messageKey] = sentKey.split(SENT)
    if (messageKey === undefined || !draftKey.startsWith(keyOf(''))) return []
    const fate = fateOf(messageKey)
    return fate === 'storing' ? [] : { sentKey, draftKey, text, isLost: fate === 'lost' }
  })
  if (settled.length === 0) return
  // The newest first: each stands before what was written after it.
  for (const { sentKey, draftKey, text, isLost } of settled.toReversed()) {
    if (isLost) unsaved.set(draftKey, [text, draftUnder(draftKey)].filter(Boolean).join('\n'))
    unsaved.set(sentKey, '')
  }
  flushDrafts()
  changes.tell()
}

/** Hears of every change, also of those that other windows have saved. */
export const subscribeDrafts = changes.add

/** Saves at once. Other windows' drafts stay as they are. */
export function flushDrafts(): void {
  clearTimeout(timer)
  if (unsaved.size === 0) return
  const saved = getPreferences().drafts
  const drafts = { ...saved, ...Object.fromEntries(unsaved) }
  stored = Object.fromEntries(Object.entries(drafts).filter(([, text]) => text))
  unsaved.clear()
  if (!sameJson(saved, stored)) savePreferences({ drafts: stored })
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
