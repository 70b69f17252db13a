import { safeRecord, z } from '#core/zod.ts'

export const id = z.string().min(1)

/** In UTC, as `2026-11-27T12:05:00.000Z`. */
export const dateTime = z.iso.datetime()

export const textUpTo = (max: number) => z.string().max(max)
export const filledText = (max: number) => z.string().check(z.minLength(1), z.maxLength(max))

/** Loses the white space around it before its length counts. */
export const trimmedText = (max: number) => z.string().check(z.trim(), z.minLength(1), z.maxLength(max))

/** The same, but it may be empty. */
export const trimmedTextUpTo = (max: number) => z.string().check(z.trim(), z.maxLength(max))

export const count = z.int().min(0)

/** Where messages are said: `channel:<id>` or `dm:<id>`. */
export type ChatPlaceId = z.output<typeof chatPlaceId>
export const chatPlaceId = z.templateLiteral([z.enum(['channel', 'dm']), ':', z.string().regex(/.+/)])

/** So that a thread can be found without looking into every channel. */
export const parentOfThread = id.optional().describe('Of a thread: the channel that it belongs to')

/** What the backend notes with an entry of a log. */
export const logDetail = safeRecord(z.string(), z.union([z.string(), z.number(), z.boolean()]))

/** Who speaks or acts for itself, such as a `thread`, a `bot` or a `coordinator`. */
export const Party = z.object({ kind: filledText(40), id })

/** What taking rows out for good answers. Rows that were gone already count as none, so it can be repeated. */
export const Erased = z.object({ removed: count.describe('How many rows went') })
