import { randomId } from '#core/random-id.ts'
import { z } from '#core/zod.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { keptValues } from '../kept-values.ts'
import { textFile } from './text-file.ts'

const textRecord = z
  .object({
    /** Also that of the request or message that it becomes: who has it already takes a second one for the same. */
    id: z.string(),
    person: z.string(),
    /** Where it is written; empty for what comes from no field. */
    place: z.string(),
    text: z.string(),
    /** When it was begun, in milliseconds. */
    at: z.number(),
    /** The address at which it was begun; empty when it doesn't go with that. */
    path: z.string(),
    state: z.enum([
      'written', // in its field
      'sent', // on its way
      'arrived', // somebody has it, but its session doesn't tell of it yet
      'back', // nobody took it: it stands in its field again, before what was written since
      'failed', // nobody took it, and only its row in the session shows it
      'covered', // an agent has written over it
      'lost', // its place is gone
    ]),
    /** Who sends it: a page, or a queue that outlasts pages. */
    by: z.string().optional(),
    /** An agent has written it, and nobody else has changed it since. */
    isAgents: z.boolean().optional(),
    /** The value that it replaces. Only the newest of these counts. */
    over: z.string().optional(),
    /** What became of its place. */
    news: z.string().optional(),
    /** As a session shows it in a row. */
    message: z.object({ session: z.string(), text: z.string(), files: z.array(textFile).readonly() }).optional(),
  })
  .readonly()

/** Something that a person has written, until somebody else has it. Fields, rows and dialogs only show it. */
export type TextRecord = z.infer<typeof textRecord>

const records = keptValues('text:', textRecord)

/** Hears of every change, also of those of other windows. */
export const subscribeTexts = records.subscribe

/** This page, as others know it. */
export const PAGE = randomId()

export const textRecordOf = (id: string): TextRecord | undefined => records.get(id)

/** What belongs to a session that has no name goes with the page. */
export const keepText = (text: TextRecord): void =>
  records.set(text.id, text, text.state !== 'arrived' && !text.message?.session.startsWith(PAGE))

export const dropText = (id: string): void => records.set(id, undefined)

/** One person's, in the order in which they were begun. */
export const findTexts = (fits: (text: TextRecord) => boolean, person = currentProfileId() ?? ''): TextRecord[] =>
  records
    .all()
    .filter(text => text.person === person && fits(text))
    .toSorted((one, other) => one.at - other.at)
