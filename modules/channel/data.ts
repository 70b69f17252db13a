import { z } from '#core/zod.ts'
import { count, dateTime, id, textUpTo, trimmedText } from '../fields.ts'

export const channelName = trimmedText(100)
export const mark = textUpTo(100)
export const tags = z.array(trimmedText(60)).max(20)

export type Channel = z.output<typeof Channel>
export const Channel = z.object({
  id,
  serverId: id,
  name: channelName,
  kind: z.enum(['text', 'voice', 'forum']),
  topic: z.string().optional(),
  category: z
    .string()
    .optional()
    .describe('The group it sits under in the server’s list, by name. Absent when it sits at the top'),
  order: count
    .optional()
    .describe(
      'Where it sits among its server’s channels, lowest first. Channels with no order come after the ones with one, oldest first',
    ),
  archived: z.boolean(),
  lastAt: dateTime.optional().describe('When the last message was said in it'),
  slowModeSeconds: count.optional().describe('Minimum seconds between messages from the same person'),
  private: z.boolean().optional().describe('When true, only invited members or server managers may see the channel'),
  mark: mark.optional().describe('An icon or short mark shown beside the channel name'),
  tags: tags.optional().describe('Labels attached to the channel'),
})

export type Pin = z.output<typeof Pin>
export const Pin = z.object({
  /** Such as `channel:<id>`. */
  placeId: id,
  messageId: id,
  /** Who pinned it. */
  by: z.string(),
})

/** A chat thread under a message. */
export type ChannelThread = z.output<typeof ChannelThread>
export const ChannelThread = z.object({
  id,
  serverId: id,
  parentId: id.describe('The channel this thread belongs to'),
  messageId: id.describe('The starter message that opened the thread'),
  name: channelName,
  createdBy: id,
  /** How many messages it holds. */
  count,
  lastAt: dateTime.optional(),
  archived: z.boolean(),
  pinned: z.boolean(),
  tags: tags.optional(),
  mark: mark.optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})
