import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { filledText, id, textUpTo } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { Call, CallState, Walk, walkStates } from './data.ts'

const ByWalk = z.object({ id })
const ByPlace = z.object({ placeId: id, walkId: id.optional() })
const Asking = ByPlace.extend({ input: z.unknown() })

const noWalk = {
  NO_WALK: {
    status: 409,
    message: 'No walk is live for this bot here. Ask the person to let you show them around first.',
  },
}
const notFound = { NOT_FOUND: { status: 404, message: 'No walk with this id' } }
const onlyAPerson = {
  ...notFound,
  ONLY_A_PERSON: { status: 403, message: "Only the person's own press does this" },
}

const writing = { ...offeredFreely, effect: 'write', consequence: null, capability: 'screen.write' } as const
const reading = { ...offeredFreely, effect: 'read', output: Walk, capability: 'screen.read' } as const
/** The person’s side of a walk needs no right to write. */
const moving = {
  ...writing,
  input: ByWalk,
  output: Walk,
  capability: 'screen.read',
  emits: ['moved'],
  example: { id: 'walk-1' },
} as const

const topic = 'members:{personId}:screens'
const Told = Call.extend({ personId: z.string() })

export const screen = defineContract({
  name: 'screen',
  description: 'Walks on which a bot reads a person’s screen, acts on it and leads them around while they watch.',
  data: { Walk, Call },
  states: {
    record: 'Walk',
    field: 'state',
    list: walkStates,
    initial: 'live',
    moves: {
      stop: { from: ['live'], to: 'stopped' },
      end: { from: ['live'], to: 'ended' },
      carryOn: { from: ['stopped', 'ended'], to: 'live' },
    },
  },
  requestIds: { keepHours: 24 },
  commands: {
    lead: {
      ...writing,
      description:
        'Ask a person to be led around their screen. Their yes covers making what `makes` names. Deleting, sending to others and paying still need a yes each time.',
      input: z.object({ placeId: id, show: filledText(120), makes: textUpTo(120).optional() }),
      output: Walk,
      errors: {
        NOT_APPROVED: {
          status: 403,
          message: 'No person has said yes on a card for this walk yet. Put the card up and wait for their yes.',
        },
      },
      tool: { needsApproval: true },
      emits: ['led'],
      example: { placeId: 'channel:c-1', show: 'How to set up a routine', makes: 'A routine for Mondays' },
    },
    // These two tell the page at once and wait for its answer, so they promise no event.
    read: {
      ...writing,
      description: 'Read the controls on the person’s screen: each with a ref, a label, a value and its actions.',
      input: Asking,
      output: z.object({ state: CallState, result: z.string() }),
      errors: noWalk,
      example: { placeId: 'channel:c-1', input: { find: 'Routines' } },
    },
    act: {
      ...writing,
      description: 'Run steps on the controls of the person’s screen. Say in the chat what each of them is.',
      input: Asking,
      output: z.object({ state: CallState, result: z.string() }),
      errors: noWalk,
      example: { placeId: 'channel:c-1', input: { steps: [{ ref: 'r-1', action: 'press' }] } },
    },
    suggest: {
      ...writing,
      description: 'Put values on controls for the person to keep or revert. The walk may be over.',
      input: Asking,
      output: z.object({ state: CallState }),
      errors: noWalk,
      emits: ['asked'],
      example: { placeId: 'channel:c-1', input: { note: 'A shorter name', changes: [{ ref: 'r-1', value: 'Docs' }] } },
    },
    finish: {
      ...writing,
      description: 'Reply to a call, as the person’s page, with what it found or did, or why it couldn’t.',
      input: ByWalk.extend({ callId: id, ok: z.boolean(), result: textUpTo(60_000) }),
      output: Call,
      errors: { ...onlyAPerson, NO_CALL: { status: 404, message: 'No call with this id' } },
      capability: 'screen.read',
      emits: ['finished', 'stepped'],
      example: { id: 'walk-1', callId: 'call-1', ok: true, result: 'Pressed Save' },
    },
    stop: {
      ...moving,
      description: 'Turn the bot’s reads and acts away, until the person carries on.',
      errors: onlyAPerson,
      move: 'stop',
    },
    carryOn: {
      ...moving,
      description: 'Let a walk go on for 5 minutes.',
      consequence: { never: 'A bot that was stopped could go on' },
      errors: onlyAPerson,
      move: 'carryOn',
    },
    end: { ...moving, description: 'Close a walk whose time ran out.', errors: notFound, move: 'end' },
    walk: {
      ...reading,
      description: 'Show the walk of this bot in a place.',
      input: ByPlace,
      errors: noWalk,
      example: { placeId: 'channel:c-1' },
    },
    get: { ...reading, description: 'Show one walk.', input: ByWalk, errors: notFound, example: { id: 'walk-1' } },
  },
  events: {
    led: { description: 'A person said yes, and a walk is live.', topic, payload: Walk },
    asked: { description: 'A bot wants the page to read, act or suggest.', topic, payload: Told },
    stepped: { description: 'The page answered a call, so the walk goes on for 5 minutes.', topic, payload: Walk },
    finished: { description: 'The page answered a call.', topic, payload: Told },
    moved: {
      description: 'A walk was stopped, ended or taken up again.',
      topic,
      payload: Walk.extend({ from: z.enum(walkStates).describe('Its state before') }),
    },
  },
})
