import { z } from '#core/zod.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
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

/** What the last start took over: it reaches the disk together with the texts, which may be long after this page. */
const TAKEN = 'earlier-drafts'

function takeOver(saved: Readonly<Record<string, string>>) {
  const isText = ([key]: readonly [string, string]) => TEXT_KEY.test(key) || key.endsWith(':over')
  const texts = Object.entries(saved).filter(isText)
  const isTaken = readStored(TAKEN) === JSON.stringify(texts)
  if (texts.length > 0) store(TAKEN, JSON.stringify(texts))
  const drafts = new Map([...(isTaken ? [] : texts), ...take('unsaved-draft:')])
  /** Nobody knows at which address it was begun. */
  const earlierText = (person: string, place: string, id?: string) => {
    const over = drafts.get(`${person}#${nameOf(place)}:over`)
    return { ...newText(place, id), person, over, path: '' }
  }
  for (const [id, stored] of take('sent-draft:')) {
    const sent = parseStored(onItsWay, stored)
    if (!sent) continue
    const { person, place, text, state, isQueued } = sent
    const isSaved = drafts.get(`${person}:${place}`) === (state === 'back' ? text : sent.saved)
    if (isSaved) drafts.delete(`${person}:${place}`)
    else if (state === 'back') continue // it has been changed since
    keepText({ ...earlierText(person, place, id), text, state, by: isQueued ? 'queue' : '' })
  }
  for (const [key, stored] of take('unsent-message:')) {
    const [person = '', session = '', id = ''] = key.split(' ')
    const row = parseStored(message, stored)
    if (row)
      keepText({
        ...earlierText(person, '', id),
        state: 'failed',
        ...textRecordOf(id),
        message: { session, ...row },
      })
  }
  for (const [key, text] of drafts) {
    const [, person = '', place] = TEXT_KEY.exec(key) ?? []
    if (place && text) keepText({ ...earlierText(person, place), text })
  }
  if (isTaken && texts.length > 0)
    savePreferences({ drafts: Object.fromEntries(Object.entries(saved).filter(entry => !isText(entry))) })
}

/** What stood under keys that begin so. */
const take = (prefix: string) =>
  storedUnder(prefix).map(key => {
    const text = readStored(prefix + key) ?? ''
    removeStored(prefix + key)
    return [key, text] as const
  })
