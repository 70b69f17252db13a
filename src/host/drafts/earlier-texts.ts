import { z } from '#core/zod.ts'
import { readStored, removeStored, storedUnder } from '#src/lib/stored-text.ts'
import { parseStored } from '#src/outbox/stored-writes.ts'
import { getHost } from '../host.ts'
import { getPreferences, savePreferences, subscribePreferences } from '../preferences/preferences.ts'
import { nameOf, newText } from './drafts.ts'
import { textFile } from './text-file.ts'
import { keepText, textRecordOf } from './text-records.ts'

/** Called once, when the page starts: takes over the texts that earlier versions kept in several places. */
export function restoreDrafts(): void {
  if (!getHost()) return takeOver({})
  const stop = subscribePreferences(() => {
    stop() // the saved ones are known
    takeOver(getPreferences().drafts)
  })
}

const onItsWay = z.object({
  person: z.string().default(''),
  place: z.string(),
  text: z.string(),
  saved: z.string().default(''),
  state: z.enum(['sent', 'back']).default('sent'),
  isQueued: z.boolean().default(false),
})
const message = z.object({ text: z.string(), files: z.array(textFile).default([]) })
/** A person and a place. Designs once had such keys, too. */
const TEXT_KEY = /^([^:#]*):(?!infrastructure)(.+)$/s

function takeOver(saved: Readonly<Record<string, string>>) {
  const drafts = new Map([...Object.entries(saved), ...take('unsaved-draft:')])
  for (const [id, stored] of take('sent-draft:')) {
    const sent = parseStored(onItsWay, stored)
    if (sent?.state !== 'sent') continue // the others stand among the drafts, too
    const { person, place, text, isQueued } = sent
    if (sent.saved && drafts.get(`${person}:${place}`) === sent.saved) drafts.delete(`${person}:${place}`)
    keepText({ ...newText(place, id), person, text, state: 'sent', by: isQueued ? 'queue' : '' })
  }
  for (const [key, stored] of take('unsent-message:')) {
    const [person = '', session = '', id = ''] = key.split(' ')
    const row = parseStored(message, stored)
    if (row)
      keepText({ ...newText('', id), person, ...textRecordOf(id), state: 'failed', message: { session, ...row } })
  }
  for (const [key, text] of drafts) {
    const [, person = '', place] = TEXT_KEY.exec(key) ?? []
    const over = place && drafts.get(`${person}#${nameOf(place)}:over`)
    if (place && text) keepText({ ...newText(place), person, text, over })
  }
  const others = Object.entries(saved).filter(([key]) => !TEXT_KEY.test(key) && !key.endsWith(':over'))
  if (others.length < Object.keys(saved).length) savePreferences({ drafts: Object.fromEntries(others) })
}

/** What stood under keys that begin so. */
const take = (prefix: string) =>
  storedUnder(prefix).map(key => {
    const text = readStored(prefix + key) ?? ''
    removeStored(prefix + key)
    return [key, text] as const
  })
