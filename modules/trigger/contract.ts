import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, Party } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { newestFirstByTime } from '../paging.ts'
import { ById, changing, example, notFound } from './command-parts.ts'
import * as data from './data.ts'
import { moveCommands, states } from './move-commands.ts'

const { Firing, Removed, Repeat, Source, Trigger, TriggerKind, triggerName, TriggerState, words } = data

const reading = { effect: 'read', capability: 'trigger.read' } as const

const badFields = {
  BAD_REPEAT: {
    status: 400,
    message:
      'A schedule or reminder needs a time that exists, a date for once, a weekday for each week and a valid cron line for custom',
  },
  NEEDS_SOURCE: { status: 400, message: 'A pull request, channel or reminder needs the thing it follows' },
  BAD_SOURCE: {
    status: 400,
    message: 'A webhook trigger requires source { kind: "webhook", key: "<96-char sha384 or 128-char sha512 hex>" }',
  },
}

const aboutTrigger = ['triggers:{id}', 'places:{placeId}:triggers'] as const
const aboutFiring = ['triggers:{triggerId}', 'places:{placeId}:triggers'] as const

export const trigger = defineContract({
  name: 'trigger',
  description: 'What starts work in a project without a person asking, and each time that it did.',
  data: { Trigger, Firing, Repeat, Source },
  states,
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...offeredAs('Made a trigger', 'Making a trigger'),
      ...changing,
      description:
        'Make a trigger in a project. It is on at once, or waits for a person to turn it on when it is proposed. A schedule or reminder has a `repeat`; a pull request, channel, reminder, GitHub event or webhook has its `source`; `change` and `check` follow merges and their verification. `target` can name a bot in place of the coordinator.',
      consequence: null,
      input: z.object({
        placeId: id,
        kind: TriggerKind,
        name: triggerName.optional(),
        what: words,
        postsIn: id.optional(),
        target: Party.optional(),
        source: Source.optional(),
        repeat: Repeat.optional(),
        proposed: z.boolean().optional(),
      }),
      errors: {
        ALREADY_CREATED: { status: 409, message: 'This owner already holds one' },
        ...badFields,
        NEEDS_NAME: { status: 400, message: 'A schedule needs a name' },
      },
      emits: ['created'],
      example: {
        placeId: 'project-1',
        kind: 'schedule',
        name: 'Morning summary',
        what: 'Sum up what happened since yesterday.',
        repeat: { every: 'weekdays', time: '09:00', timeZone: 'America/New_York' },
      },
    },
    change: {
      ...offeredAs('Changed a trigger', 'Changing a trigger'),
      ...changing,
      description: 'Change what a schedule, reminder or routine does, when, on what, and where it posts.',
      consequence: null,
      input: ById.extend({
        name: triggerName.optional(),
        what: words.optional(),
        postsIn: id.optional(),
        source: Source.optional(),
        repeat: Repeat.optional(),
      }),
      errors: {
        ...notFound,
        ...badFields,
        NOTHING_TO_CHANGE: {
          status: 400,
          message: 'A pull request or channel follow has no time or words to change. Remove it and add another',
        },
      },
      emits: ['changed'],
      example: { ...example, what: 'Sum up the week.' },
    },
    ...moveCommands,
    remove: {
      ...offeredAs('Removed a trigger', 'Removing a trigger'),
      ...changing,
      description: 'Remove a trigger with the record of its runs.',
      consequence: 'Deletes this task with the record of its runs',
      input: ById,
      output: Removed,
      errors: notFound,
      emits: ['removed'],
      example,
    },
    fire: {
      ...offeredAs('Fired a trigger', 'Firing a trigger'),
      ...changing,
      description:
        'Fire a trigger for one cause, and start its work when it is on. The same cause again changes nothing. `note` holds details that go below the trigger’s own words.',
      consequence: null,
      input: ById.extend({ cause: data.cause, note: words.optional() }),
      output: Firing,
      errors: notFound,
      emits: ['fired', 'changed'],
      example: { ...example, cause: 'trigger-1:2026-11-27T14:00:00.000Z' },
    },
    get: {
      ...offeredAs('Read a trigger', 'Reading a trigger'),
      ...reading,
      description: 'Show one trigger.',
      input: ById,
      output: Trigger,
      errors: notFound,
      example,
    },
    listForPlace: {
      ...offeredAs('Listed the triggers', 'Listing the triggers'),
      ...reading,
      description: 'List a project’s triggers, newest first.',
      input: z.object({ placeId: id, ...newestFirstByTime }),
      output: z.array(Trigger),
      errors: {},
      example: { placeId: 'project-1' },
    },
    listFirings: {
      ...offeredAs('Listed trigger runs', 'Listing trigger runs'),
      ...reading,
      description: 'List when a project’s triggers fired, or one of them, newest first.',
      input: z.object({ placeId: id, triggerId: id.optional(), ...newestFirstByTime }),
      output: z.array(Firing),
      errors: {},
      example: { placeId: 'project-1' },
    },
  },
  events: {
    created: { description: 'A trigger was made.', topic: aboutTrigger, payload: Trigger },
    changed: {
      description: 'A trigger’s words, time, place to post or next run changed.',
      topic: aboutTrigger,
      payload: Trigger,
    },
    moved: {
      description: 'A trigger was turned on, paused, stopped or ended. The payload is the trigger after that.',
      topic: aboutTrigger,
      payload: Trigger.extend({ from: TriggerState }),
    },
    removed: { description: 'A trigger was removed.', topic: aboutTrigger, payload: Removed },
    snapshot: {
      description: 'The trigger as it is, said again so that a list can be rebuilt. Nothing acts on it.',
      topic: aboutTrigger,
      payload: Trigger,
    },
    firingSnapshot: {
      description: 'A run, said again so that a list can be rebuilt. Nothing acts on it.',
      topic: aboutFiring,
      payload: Firing,
    },
    fired: { description: 'A trigger fired: it ran, was skipped or failed.', topic: aboutFiring, payload: Firing },
  },
})
