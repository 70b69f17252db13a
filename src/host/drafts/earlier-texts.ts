import { z } from '#core/zod.ts'
import { readStored, removeStored, storedUnder } from '#src/lib/stored-text.ts'
import { parseStored } from '#src/outbox/stored-writes.ts'
import { getHost } from '../host.ts'
import { getPreferences, savePreferences, subscribePreferences } from '../preferences/preferences.ts'
import { nameOf, newText } from './drafts.ts'
import { keepText, type TextRecord } from './text-records.ts'

const sentDraft = z.object({
  person: z.string().default(''),
  place: z.string(),
  text: z.string(),
  saved: z.string().default(''),
  state: z.enum(['sent', 'back']).default('sent'),
  isQueued: z.boolean().default(false),
})
const unsentMessage = z.object({ messageId: z.string(), text: z.string(), files: z.array(z.any()).default([]) })

/** Called once, when the page starts: takes over the texts that earlier versions kept in several places. */
export function restoreDrafts(): void {
  if (!getHost()) return takeOver({})
  const stop = subscribePreferences(() => {
    stop() // the saved ones are known
    takeOver(getPreferences().drafts)
  })
}

function takeOver(saved: Readonly<Record<string, string>>) {
  const drafts = new Map(Object.entries(saved))
  for (const [key, text] of take('unsaved-draft:')) drafts.set(key, text)
  const sent = new Map<string, TextRecord>()
  for (const [id, stored] of take('sent-draft:')) {
    const draft = parseStored(sentDraft, stored)
    if (draft?.state !== 'sent') continue // the others stand among the drafts, too
    const { person, place, text, isQueued } = draft
    const key = `${person}:${place}`
    if (draft.saved && drafts.get(key) === draft.saved) drafts.delete(key)
    sent.set(id, { ...newText(place), id, person, text, state: 'sent', by: isQueued ? 'queue' : '' })
  }
  for (const [key, stored] of take('unsent-message:')) {
    const message = parseStored(unsentMessage, stored)
    const [person = '', session = ''] = key.split(' ')
    if (!message) continue
    const { messageId: id, text, files } = message
    sent.set(id, { ...newText(''), id, person, ...sent.get(id), state: 'failed', message: { session, text, files } })
  }
  sent.forEach(keepText)
  for (const [key, text] of drafts) {
    const [, person = '', place = ''] = TEXT_KEY.exec(key) ?? []
    if (text && place)
      keepText({ ...newText(place), person, text, over: drafts.get(`${person}#${nameOf(place)}:over`) })
  }
  const others = Object.entries(saved).filter(([key]) => !TEXT_KEY.test(key) && !key.endsWith(':over'))
  if (others.length < Object.keys(saved).length) savePreferences({ drafts: Object.fromEntries(others) })
}

/** A person and a place. Designs once had such keys, too. */
const TEXT_KEY = /^([^:#]*):(?!infrastructure)(.+)$/s

/** What stood under keys that begin so. */
const take = (prefix: string) =>
  storedUnder(prefix).map(key => {
    const text = readStored(prefix + key) ?? ''
    removeStored(prefix + key)
    return [key, text] as const
  })
