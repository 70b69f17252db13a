import { z } from '#core/zod.ts'
import { count, dateTime, id, textUpTo, trimmedText } from '../fields.ts'

const address = {
  placeId: id,
  key: trimmedText(200).describe('Its name in the place. It may be shaped like a path'),
}
export const Address = z.object(address)
export const text = textUpTo(128_000)

/** An entry without its text. */
export type Summary = z.output<typeof Summary>
export const Summary = z.object({
  id: z.string(),
  ...address,
  bytes: count,
  updatedAt: dateTime,
  expiresAt: dateTime,
  writtenBy: z.string().describe('The person or bot that the writer acted for'),
  writtenVia: z.string().optional().describe('The session that wrote it, such as `thread:th-1`'),
})

export type Entry = z.output<typeof Entry>
export const Entry = Summary.extend({ text })

export const Dropped = z.object({ id: z.string(), ...address, droppedBy: z.string(), droppedAt: dateTime })
