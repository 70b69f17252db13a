import { z } from '#core/zod.ts'
import { dateTime, id, Party, trimmedText } from '../fields.ts'

export const words = trimmedText(20_000)

/** What one session says to another, for the person behind it. */
export type BackgroundMessage = z.output<typeof BackgroundMessage>
export const BackgroundMessage = z.object({
  id: z.string(),
  from: Party,
  fromPlace: z.string(),
  to: Party,
  toPlace: z.string(),
  text: words,
  replyTo: id.optional(),
  actedFor: z.string().describe('The person behind the sender'),
  sentAt: dateTime,
  heldFor: dateTime.optional().describe('Present while it waits for a thread that is set aside'),
})
