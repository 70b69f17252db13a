import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredFreely, onlyBackend } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import * as data from './data.ts'
import { cannotMake, nameTaken, noPlace, notYours } from './refusals.ts'
import { templateCommands } from './template-commands.ts'

const { Bot, BotDecision, BotTemplate, InviteReservation, Joined, Left, Page, Removed, RoutingPolicy, Starter } = data

const ByPlace = z.object({ id, placeId: id })
const pages = paging({ limit: 20, max: 100 })

const profile = {
  face: data.face.optional(),
  personality: data.personality.optional(),
  model: data.modelId.optional(),
  routing: RoutingPolicy.optional(),
}

const forMaker = { ...offeredFreely, capability: 'bot.maker' } as const
const forReaders = { ...offeredFreely, capability: 'bot.placeRead' } as const
const onlyTheListener = { reason: 'Only the backend’s listener records decisions.' }
const topic = 'members:{makerId}:bots'

export const bot = defineContract({
  name: 'bot',
  description:
    'The bots that people make: their names, jobs, models and places, the templates shared from them, and how they decided to answer.',
  data: { Bot, Joined, Left, Removed, Page, Starter, BotTemplate, InviteReservation, BotDecision, RoutingPolicy },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...offeredFreely,
      description:
        'Make a bot in a place, or in the caller’s home place. The same name and job by the same person in the same place is the bot already made.',
      consequence: null,
      effect: 'write',
      input: z.object({ name: data.botName, job: data.job, ...profile, placeId: id.optional() }),
      output: Bot,
      errors: cannotMake,
      capability: {
        reason:
          'Anyone, a bot included, makes their own bot. The backend makes sure that the caller may see the place and holds can_create_bots on its server.',
      },
      emits: ['created'],
      example: { name: 'Scout', job: 'Answer questions about our releases', placeId: 'channel:c-1' },
    },
    get: {
      ...forMaker,
      description: 'Show one bot the caller made.',
      effect: 'read',
      input: z.object({ id }),
      output: Bot,
      errors: notYours,
      example: { id: 'bot-1' },
    },
    update: {
      ...forMaker,
      description: 'Change a bot’s name, face, personality, job, model or routing. A field left out stays as it is.',
      consequence: null,
      effect: 'write',
      input: z.object({ id, name: data.botName.optional(), job: data.job.optional(), ...profile }),
      output: Bot,
      errors: { ...notYours, ...nameTaken },
      emits: ['updated'],
      example: { id: 'bot-1', personality: 'Short and friendly' },
    },
    join: {
      ...forMaker,
      description: 'Put a bot into another place. A bot that is there already is left as it is.',
      consequence: 'Lets this bot in',
      effect: 'write',
      input: ByPlace,
      output: Bot,
      errors: { ...notYours, ...nameTaken, ...noPlace },
      emits: ['updated', 'joined'],
      example: { id: 'bot-1', placeId: 'channel:c-2' },
    },
    leave: {
      ...forMaker,
      description: 'Take a bot out of a place it joined. It never leaves its home place.',
      consequence: 'Takes this bot out',
      effect: 'write',
      input: ByPlace,
      output: Bot,
      errors: { ...notYours, HOME_PLACE: { status: 409, message: 'A bot cannot leave its home place' } },
      emits: ['updated', 'left'],
      example: { id: 'bot-1', placeId: 'channel:c-2' },
    },
    pause: {
      ...forMaker,
      description: 'Pause a bot, or let it go on.',
      consequence: null,
      effect: 'write',
      input: z.object({ id, paused: z.boolean() }),
      output: Bot,
      errors: notYours,
      emits: ['updated'],
      example: { id: 'bot-1', paused: true },
    },
    remove: {
      ...forMaker,
      description: 'Take a bot away from its maker and every place.',
      consequence: 'Dismisses this bot',
      effect: 'destructive',
      input: z.object({ id }),
      output: Removed,
      errors: notYours,
      tool: { needsApproval: true, did: 'Removed a bot', doing: 'Removing a bot' },
      emits: ['removed'],
      example: { id: 'bot-1' },
    },
    list: {
      ...offeredFreely,
      description: 'List the caller’s own bots, newest first, a page at a time, optionally only those in one place.',
      effect: 'read',
      input: z.object({ placeId: id.optional(), ...pages }),
      output: Page,
      errors: invalidCursor,
      capability: { reason: 'A person lists their own bots and the backend reads by the caller’s id.' },
      example: { limit: 20 },
    },
    listInPlace: {
      ...forReaders,
      description: 'List the bots of a place, paused ones too, newest first, a page at a time.',
      effect: 'read',
      input: z.object({ placeId: id, ...pages }),
      output: Page,
      errors: invalidCursor,
      example: { placeId: 'channel:c-1', limit: 20 },
    },
    starters: {
      ...offeredFreely,
      description: 'List the ready-made bots to begin with.',
      effect: 'read',
      input: z.object({}),
      output: z.array(Starter),
      errors: {},
      capability: { reason: 'The starters are fixed public presets.' },
      example: {},
    },
    ...templateCommands,
    recordDecision: {
      description: 'Keep how the bots of a place decided whether to answer, so that it can be looked into.',
      consequence: onlyBackend,
      effect: 'write',
      input: data.NewDecision,
      output: BotDecision,
      errors: notYours,
      capability: 'bot.maker',
      tool: onlyTheListener,
      cli: onlyTheListener,
      emits: ['decisionRecorded'],
      example: {
        id: 'bot-1',
        placeId: 'channel:c-1',
        messageId: 'm-1',
        why: 'message',
        model: 'listener-small',
        bots: [{ botId: 'bot-1', name: 'Scout', quiet: 0.1, react: 0.2, say: 0.7, annoyance: 0, outcome: 'say' }],
      },
    },
    listDecisions: {
      ...forReaders,
      description: 'List how the bots of a place lately decided whether to answer, newest first.',
      effect: 'read',
      input: z.object({ placeId: id, limit: pages.limit }),
      output: z.array(BotDecision),
      errors: {},
      example: { placeId: 'channel:c-1', limit: 20 },
    },
  },
  events: {
    created: { description: 'A bot was made.', topic, payload: Bot },
    updated: {
      description: 'A bot’s profile, model, routing, pause or places changed. The payload is the bot as it is now.',
      topic,
      payload: Bot,
    },
    joined: { description: 'A bot joined another place.', topic, payload: Joined },
    left: { description: 'A bot left a place it had joined.', topic, payload: Left },
    removed: { description: 'A bot was removed.', topic, payload: Removed },
    templateCreated: {
      description: 'A template was made from a bot.',
      topic: 'bots:{botId}:templates',
      payload: BotTemplate,
    },
    invitesReserved: {
      description: 'Invitations were reserved for a template code.',
      topic: 'bots:{code}:invites',
      payload: InviteReservation,
    },
    decisionRecorded: {
      description: 'The bots of a place decided whether to answer.',
      topic: 'places:{placeId}:botDecisions',
      payload: BotDecision,
    },
  },
})
