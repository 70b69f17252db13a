import { z } from '#core/zod.ts'
import { chatPlaceId, dateTime, id, trimmedText } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const chatName = trimmedText(100)
/** An icon or short mark shown beside the chat. */
export const mark = trimmedText(100)

export const Member = z.object({ id, kind: z.enum(['person', 'bot']) })

export type DirectChat = z.output<typeof DirectChat>
export const DirectChat = z.object({
  id,
  /** Where its messages are: `dm:<id>`. */
  placeId: chatPlaceId,
  /** Everyone in the chat, the caller included. */
  members: z.array(Member).min(1),
  name: chatName.optional(),
  mark: mark.optional(),
  /** Archived chats stay in the list, marked, and keep their messages. */
  archived: z.boolean(),
  /** Absent until the first message. */
  lastActivityAt: dateTime.optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

/** Who joined or left. */
export const Membership = z.object({ chatId: id, memberId: id })

export const Page = pageOf(DirectChat)
