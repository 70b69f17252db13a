import { z } from '#core/zod.ts'
import { dateTime, filledText } from '../fields.ts'

export const bound = {
  kind: filledText(200).describe('The kind of the thing, such as `repository`'),
  thingId: filledText(200),
  placeId: filledText(200),
}

/** One thing on one place. */
export type Attachment = z.output<typeof Attachment>
export const Attachment = z.object(bound)

/** An attachment in force. */
export type Binding = z.output<typeof Binding>
export const Binding = z.object({ ...bound, attachedBy: z.string(), attachedAt: dateTime })

export const Detached = Binding.extend({ detachedBy: z.string(), detachedAt: dateTime })
