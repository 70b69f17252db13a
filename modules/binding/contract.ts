import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { offeredAs, offeredFreely } from '../offered.ts'
import { Attachment, Binding, bound, Detached } from './data.ts'

const { kind, placeId, thingId } = bound

const unknownPlace = { UNKNOWN_PLACE: { status: 404, message: 'No place with this id' } }
const notAttached = { NOT_ATTACHED: { status: 404, message: 'This thing isn’t attached to this place' } }

const writing = { effect: 'write', input: Attachment, capability: 'binding.write' } as const
const letsUseTools = 'Lets threads use this connector’s tools'
/** By the kind of what is attached. */
const letsIn = new Map([
  ['repository', 'Lets threads read and change this repository'],
  ['connector', letsUseTools],
])

const reading = { effect: 'read', capability: 'binding.read' } as const
const example = { kind: 'policy', thingId: 'merge-on-green', placeId: 'project-1' }
const topic = ['places:{placeId}:bindings', 'things:{kind}:{thingId}:bindings'] as const

export const binding = defineContract({
  name: 'binding',
  description:
    'What is attached to a place. It holds there and at every narrower place that has nothing of its kind itself.',
  data: { Attachment, Binding, Detached },
  requestIds: { keepHours: 24 },
  commands: {
    attach: {
      ...offeredAs('Attached a thing', 'Attaching a thing'),
      ...writing,
      description:
        'Attach a thing to a place. It holds there, and at each narrower place without a thing of that kind.',
      consequence: ({ kind: given }: Attachment) => letsIn.get(given) ?? null,
      output: Binding,
      errors: {
        ...unknownPlace,
        ALREADY_ATTACHED: { status: 409, message: 'This thing is already attached to this place' },
      },
      emits: ['attached'],
      example,
    },
    detach: {
      ...offeredAs('Detached a thing', 'Detaching a thing'),
      ...writing,
      description: 'Take a thing off a place. A thing of its kind on a wider place holds there again.',
      consequence: ({ kind: given }: Attachment) => (given === 'connectorOff' ? letsUseTools : null),
      output: Detached,
      errors: notAttached,
      emits: ['detached'],
      example,
    },
    promote: {
      ...offeredFreely,
      ...writing,
      description: 'Make an attached thing the last attached of its kind at its place, so that it wins there.',
      consequence: null,
      output: Binding,
      errors: notAttached,
      emits: ['attached'],
      example,
    },
    list: {
      ...offeredAs('Listed what is attached', 'Listing what is attached'),
      ...reading,
      description: 'List what is attached to a place itself, last attached first.',
      input: z.object({ placeId }),
      output: z.array(Binding),
      errors: {},
      example: { placeId: 'project-1' },
    },
    resolve: {
      ...offeredAs('Checked what is attached', 'Checking what is attached'),
      ...reading,
      description: 'Show the thing of a kind that holds at a place, or null.',
      input: z.object({ kind, placeId }),
      output: Binding.nullable(),
      errors: unknownPlace,
      example: { kind: 'policy', placeId: 'thread-1' },
    },
    inherited: {
      ...offeredAs('Listed inherited attachments', 'Listing inherited attachments'),
      ...reading,
      description: 'List every thing of a kind that holds at a place, from the widest place down, each once.',
      input: z.object({ kind, placeId }),
      output: z.array(Binding),
      errors: unknownPlace,
      example: { kind: 'instructions', placeId: 'thread-1' },
    },
    places: {
      ...offeredFreely,
      description: 'List the places that a thing is attached to, last attached first, as far as the caller may read.',
      effect: 'read',
      input: z.object({ kind, thingId }),
      output: z.array(Binding),
      errors: {},
      capability: { reason: 'It reads across places and keeps those whose bindings the caller may read.' },
      example: { kind: 'policy', thingId: 'merge-on-green' },
    },
  },
  events: {
    attached: { description: 'A thing was attached to a place.', topic, payload: Binding },
    detached: { description: 'A thing was taken off a place.', topic, payload: Detached },
  },
})
