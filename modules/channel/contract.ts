import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, textUpTo } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { Channel, channelName, ChannelThread, mark, Pin, tags } from './data.ts'

/** The server that holds the channel or place, when the caller knows it. */
const serverId = id.optional()
const byId = { id, serverId }
const topic = textUpTo(1000)
const category = textUpTo(100)
/** Six hours at most. */
const slowModeSeconds = z.int().min(0).max(21_600)

const noChannel = { NOT_FOUND: { status: 404, message: 'No such channel, or you can’t see it' } }
const noServer = { NOT_FOUND: { status: 404, message: 'No such server, or you aren’t in it' } }
const noPlace = { NOT_FOUND: { status: 404, message: 'No such place, or you can’t see it' } }
const notAllowed = { NOT_ALLOWED: { status: 403, message: 'Only someone who manages the server may do that' } }

const whereRightsAllow = {
  ...offeredFreely,
  capability: { reason: 'The server rights port answers for the caller with the server membership and role checks' },
} as const

export const channel = defineContract({
  name: 'channel',
  description: 'A place to talk inside a server: its name, kind, order, settings, topic, threads, pins and read marks.',
  data: { Channel, Pin, ChannelThread },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...whereRightsAllow,
      description: 'Add a channel to a server.',
      consequence: null,
      effect: 'write',
      input: z.object({
        id: id
          .optional()
          .describe('An optional id chosen when pairing this channel with another record under the same id'),
        serverId: id,
        name: channelName,
        kind: Channel.shape.kind,
        topic: topic.optional(),
        category: category.optional(),
        slowModeSeconds: slowModeSeconds.optional(),
        private: z.boolean().optional(),
        mark: mark.optional(),
        tags: tags.optional(),
        key: filledText(100)
          .optional()
          .describe(
            'A key the sender makes for this channel and sends again with each try. The same person with the same key in a server is one channel',
          ),
      }),
      output: Channel,
      errors: { ...notAllowed, ...noServer },
      emits: ['created'],
      example: { serverId: 's-1', name: 'general', kind: 'text' },
    },
    rename: {
      ...whereRightsAllow,
      description: 'Change a channel’s name.',
      consequence: null,
      effect: 'write',
      input: z.object({ ...byId, name: channelName }),
      output: Channel,
      errors: { ...noChannel, ...notAllowed },
      emits: ['changed'],
      example: { id: 'c-1', name: 'general' },
    },
    setTopic: {
      ...whereRightsAllow,
      description: 'Change a channel’s topic.',
      consequence: null,
      effect: 'write',
      input: z.object({ ...byId, topic }),
      output: Channel,
      errors: { ...noChannel, ...notAllowed },
      emits: ['changed'],
      example: { id: 'c-1', topic: 'Plans for the week' },
    },
    configure: {
      ...whereRightsAllow,
      description: 'Update a channel’s slow mode, privacy, mark or tags.',
      consequence: ({ private: isPrivate }: { readonly private?: boolean }) =>
        isPrivate === false ? 'Lets everybody on the server read this channel' : null,
      effect: 'write',
      // A field left out keeps its value; null takes the setting off.
      input: z.object({
        ...byId,
        slowModeSeconds: slowModeSeconds.nullish(),
        private: z.boolean().optional(),
        mark: mark.nullish(),
        tags: tags.nullish(),
      }),
      output: Channel,
      errors: { ...noChannel, ...notAllowed },
      emits: ['changed'],
      example: { id: 'c-1', slowModeSeconds: 10 },
    },
    move: {
      ...whereRightsAllow,
      description:
        'Put a channel under another category, or at the top with no category, and say where it sits among the server’s channels.',
      consequence: null,
      effect: 'write',
      input: z.object({
        ...byId,
        category: category.nullish(),
        after: id
          .nullish()
          .describe('Put it right after this channel. Null puts it first. Leave out to keep its place'),
      }),
      output: Channel,
      errors: { ...noChannel, ...notAllowed },
      emits: ['changed'],
      example: { id: 'c-1', after: 'c-2' },
    },
    archive: {
      ...whereRightsAllow,
      description: 'Put a channel away, or bring it back. Its messages stay. Doing it again changes nothing.',
      consequence: 'Archives this channel, or brings it back',
      effect: 'write',
      input: z.object({ ...byId, archived: z.boolean() }),
      output: Channel,
      errors: { ...noChannel, ...notAllowed },
      tool: { needsApproval: true },
      emits: ['changed'],
      example: { id: 'c-1', archived: true },
    },
    list: {
      ...whereRightsAllow,
      description:
        'The channels in a server that the caller may see, in order. Archived ones are left out unless asked for.',
      effect: 'read',
      input: z.object({ serverId: id, includeArchived: z.boolean().default(false) }),
      output: z.object({ items: z.array(Channel) }),
      errors: noServer,
      example: { serverId: 's-1' },
    },
    get: {
      ...whereRightsAllow,
      description: 'Read one channel.',
      effect: 'read',
      input: z.object(byId),
      output: Channel,
      errors: noChannel,
      example: { id: 'c-1' },
    },
    pin: {
      ...whereRightsAllow,
      description:
        'Pin a message in its place, or take the pin off when it is already pinned. Say `pinned` to set the state, so a retry changes nothing.',
      consequence: null,
      effect: 'write',
      input: z.object({
        messageId: id,
        placeId: id.optional(),
        serverId,
        pinned: z.boolean().optional().describe('The state to leave it in. Leave it out to flip the pin'),
      }),
      output: z.object({ pinned: z.boolean() }),
      errors: {
        NOT_FOUND: { status: 404, message: 'No such message, or you can’t see its place' },
        NOT_ALLOWED: { status: 403, message: 'You can’t pin there' },
      },
      emits: ['pinned'],
      example: { messageId: 'm-1' },
    },
    pins: {
      ...whereRightsAllow,
      description: 'The messages pinned in a place.',
      effect: 'read',
      input: z.object({ placeId: id, serverId }),
      output: z.object({ items: z.array(Pin) }),
      errors: noPlace,
      example: { placeId: 'channel:c-1' },
    },
    markRead: {
      ...whereRightsAllow,
      description: 'Mark a place read for the caller up to its newest message.',
      consequence: null,
      effect: 'write',
      input: z.object({ placeId: id, serverId }),
      output: z.object({ readAt: dateTime }),
      errors: noPlace,
      example: { placeId: 'channel:c-1' },
    },
    createThread: {
      ...whereRightsAllow,
      description: 'Record a chat thread attached to a message in a channel.',
      consequence: null,
      effect: 'write',
      input: z.object({
        serverId: id,
        parentId: id,
        messageId: id,
        name: channelName,
        tags: tags.optional(),
        mark: mark.optional(),
      }),
      output: ChannelThread,
      errors: noChannel,
      emits: ['threadChanged'],
      example: { serverId: 's-1', parentId: 'c-1', messageId: 'm-1', name: 'Launch' },
    },
    updateThread: {
      ...whereRightsAllow,
      description: 'Update a channel thread’s name, archive state, pin state, tags, mark or message count.',
      consequence: null,
      effect: 'write',
      input: z.object({
        ...byId,
        name: channelName.optional(),
        archived: z.boolean().optional(),
        pinned: z.boolean().optional(),
        tags: tags.nullish(),
        mark: mark.nullish(),
        count: count.optional(),
        lastAt: dateTime.optional(),
      }),
      output: ChannelThread,
      errors: { ...noChannel, ...notAllowed },
      emits: ['threadChanged'],
      example: { id: 't-1', pinned: true },
    },
    listThreads: {
      ...whereRightsAllow,
      description: 'List the threads under a channel.',
      effect: 'read',
      input: z.object({ serverId: id, parentId: id, includeArchived: z.boolean().default(false) }),
      output: z.object({ items: z.array(ChannelThread) }),
      errors: noChannel,
      example: { serverId: 's-1', parentId: 'c-1' },
    },
  },
  events: {
    created: {
      description: 'A channel was added to a server.',
      topic: 'servers:{serverId}:channels',
      payload: Channel,
    },
    changed: {
      description:
        'A channel was renamed, moved, configured, given a topic, archived or brought back. The payload is the channel as it is now.',
      topic: 'servers:{serverId}:channels',
      payload: Channel,
    },
    pinned: {
      description: 'A message was pinned or unpinned.',
      topic: 'places:{placeId}:pins',
      payload: z.object({ placeId: id, messageId: id, pinned: z.boolean() }),
    },
    threadChanged: {
      description: 'A channel thread was created or updated.',
      topic: 'servers:{serverId}:channels',
      payload: ChannelThread,
    },
  },
})
