import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, filledText, id, Party, trimmedText } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { newestFirst } from '../paging.ts'
import { Ask, askStates, Option, options, values } from './data.ts'

const ById = z.object({ id })
const notFound = { NOT_FOUND: { status: 404, message: 'No ask with this id' } }

const NewAsk = z
  .object({
    askedBy: Party,
    placeId: id,
    alsoIn: id.optional(),
    askedOf: id.optional(),
    askedFor: id.optional(),
    key: filledText(200).optional(),
    title: trimmedText(100).optional(),
    personOnly: z.boolean().optional(),
    multiple: z.boolean().optional(),
    setup: z.boolean().optional(),
    request: trimmedText(300),
    reason: trimmedText(2000).optional(),
    options: options.refine(
      list => new Set(list.map(({ value }) => value)).size === list.length,
      'Each option needs its own value',
    ),
    background: z.boolean().optional().describe('Chats show a note that links to it'),
  })
  .refine(({ setup, options: list }) => setup || list.filter(({ recommended }) => recommended).length <= 1, {
    message: 'One option at most is recommended',
    path: ['options'],
  })

const topic = ['asks:{id}', 'places:{placeId}:asks', 'places:{secondPlaceId}:asks']
/** In one place only, `secondPlaceId` is that place again. */
const Shown = Ask.extend({ secondPlaceId: z.string() })

export const ask = defineContract({
  name: 'ask',
  description: 'Questions and approvals that wait for a person’s answer.',
  data: { Ask, Option },
  states: {
    record: 'Ask',
    field: 'state',
    list: askStates,
    initial: 'waiting',
    moves: {
      answer: { from: ['waiting', 'answered'], to: 'answered' },
      withdraw: { from: ['waiting'], to: 'withdrawn' },
    },
  },
  requestIds: { keepHours: 24 },
  commands: {
    ask: {
      ...offeredAs('Asked for an answer', 'Asking for an answer'),
      description:
        'Put a question in a place, and in a second one when `alsoIn` names it. An option with a `step` runs that step and doesn’t answer.',
      consequence: 'Asks others a question as you',
      effect: 'write',
      input: NewAsk,
      output: Ask,
      errors: {
        ALREADY_ASKED: { status: 409, message: 'This owner already holds an ask' },
        NO_WAY_TO_CLOSE: {
          status: 400,
          message: 'An ask whose options are all steps needs a key, or a plain option beside them',
        },
      },
      capability: 'ask.write',
      emits: ['asked', 'noted'],
      example: {
        askedBy: { kind: 'thread', id: 'thread-1' },
        placeId: 'project-1',
        request: 'Merge the new login page?',
        options: [
          { value: 'yes', label: 'Merge', recommended: true },
          { value: 'no', label: 'Not yet' },
        ],
      },
    },
    answer: {
      ...offeredFreely,
      description:
        'Answer with one option’s `value`, or with `values` where several can be picked. An ask keeps its first answer.',
      consequence: 'Answers this question as you',
      effect: 'write',
      input: z.object({ id, value: id.optional(), values: values.optional(), words: filledText(1000).optional() }),
      output: Ask,
      errors: {
        ...notFound,
        NOT_AN_OPTION: { status: 400, message: 'The ask has no option with this value' },
        NO_ANSWER: { status: 400, message: 'Send `value`, or `values` for an ask that allows several answers' },
        NOT_MULTIPLE: { status: 400, message: 'This ask takes one answer' },
        OWN_ASK: { status: 403, message: 'Whoever asked can’t answer its own ask' },
        ONLY_A_PERSON: {
          status: 403,
          message: 'Only a person’s own press answers this ask. A bot, or a session acting for a person, can’t',
        },
      },
      capability: 'ask.answer',
      move: 'answer',
      emits: ['answered'],
      example: { id: 'ask-1', value: 'yes' },
    },
    erase: {
      ...offeredOnApproval('Erased an ask', 'Erasing an ask'),
      description: 'Take an ask out for good, in any state, as when its project is removed.',
      consequence: 'Deletes this question',
      effect: 'destructive',
      input: ById,
      output: Erased,
      errors: {},
      capability: 'ask.write',
      emits: ['erased'],
      example: { id: 'ask-1' },
    },
    withdraw: {
      ...offeredAs('Took back a question', 'Taking back a question'),
      description: 'Close an ask that no longer needs an answer.',
      consequence: 'Discards this question',
      effect: 'write',
      input: z.object({
        id,
        outcome: trimmedText(100).optional().describe('Why, in a few words that are shown after “No longer needed”'),
        chose: trimmedText(100)
          .optional()
          .describe('The step option that the caller pressed to make what it waited on'),
      }),
      output: Ask,
      errors: notFound,
      capability: 'ask.write',
      move: 'withdraw',
      emits: ['withdrawn'],
      example: { id: 'ask-1', outcome: 'merged by hand' },
    },
    get: {
      ...offeredAs('Checked for an answer', 'Checking for an answer'),
      description: 'Show one ask.',
      effect: 'read',
      input: ById,
      output: Ask,
      errors: notFound,
      capability: 'ask.read',
      example: { id: 'ask-1' },
    },
    listForPlace: {
      ...offeredAs('Looked at the open questions', 'Looking at the open questions'),
      description:
        'List the waiting asks of a place, oldest first. With `closed` it lists every ask there, newest first, a page at a time.',
      effect: 'read',
      input: z.object({ placeId: id, closed: z.boolean().optional(), ...newestFirst }),
      output: z.array(Ask),
      errors: {},
      capability: 'ask.read',
      example: { placeId: 'project-1' },
    },
    listForPerson: {
      ...offeredFreely,
      description: 'List the waiting asks put to the caller, oldest first.',
      effect: 'read',
      input: z.object({}),
      output: z.array(Ask),
      errors: {},
      capability: { reason: 'It lists only the caller’s own asks, so there’s no place to hold a right in' },
      example: {},
    },
  },
  events: {
    erased: {
      description: 'An ask was taken out. It names only the ask, its places and the person it was put to.',
      topic,
      payload: z.object({
        id: z.string(),
        placeId: z.string(),
        secondPlaceId: z.string(),
        askedOf: z.string().optional(),
        key: z.string().optional(),
      }),
    },
    asked: { description: 'An ask was made.', topic, payload: Shown },
    answered: { description: 'An ask was answered. The payload holds the answer.', topic, payload: Shown },
    withdrawn: { description: 'An ask was withdrawn.', topic, payload: Shown },
    noted: {
      description: 'An ask was made in the background. A chat shows a note that links to it.',
      topic: 'places:{placeId}:asks',
      payload: z.object({ askId: z.string(), placeId: z.string(), askedBy: Party, request: z.string() }),
    },
  },
})
