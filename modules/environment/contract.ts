import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, filledText, id } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import * as data from './data.ts'

const { Environment, Fields, HostSecret, MachineUse, Patch } = data

const ByPlace = z.object({ placeId: id })
const ById = z.object({ placeId: id, id })

const notFound = { NOT_FOUND: { status: 404, message: 'No environment with this id in this place' } }

const writing = { effect: 'write', output: Environment, capability: 'environment.write' } as const
const reading = { effect: 'read', capability: 'environment.read' } as const
const example = { placeId: 'project-1', id: 'env-1' }
const topic = 'places:{placeId}:environments'

export const environment = defineContract({
  name: 'environment',
  description: 'The setups from which the sandboxes of threads are made, and the machines that threads used.',
  data: { Fields, Patch, HostSecret, Environment, MachineUse },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...offeredAs('Created an environment', 'Creating an environment'),
      ...writing,
      description:
        'Make an environment in a place. Threads use it once it is attached there. A key that the place has already answers the environment that holds it.',
      consequence: null,
      input: Fields.partial().extend({
        placeId: id,
        name: Fields.shape.name,
        key: data.environmentKey.optional(),
      }),
      errors: {},
      emits: ['created'],
      example: { placeId: 'project-1', name: 'Node', packages: ['ripgrep'], setup: 'npm ci' },
    },
    update: {
      ...offeredAs('Updated an environment', 'Updating an environment'),
      ...writing,
      description: 'Change an environment. A sandbox that runs keeps what it started with.',
      consequence: ({ patch }: { readonly patch: { readonly allow?: unknown } }) =>
        patch.allow === undefined ? null : 'Changes what threads may reach on the internet',
      input: ById.extend({ patch: Patch }),
      errors: notFound,
      emits: ['updated'],
      example: { ...example, patch: { allow: null } },
    },
    addSecret: {
      ...writing,
      description:
        'Keep a secret that is put into requests to its hosts, outside the sandbox. Its value is never shown again.',
      consequence: 'Lets threads use this secret',
      input: ById.extend({
        name: data.name,
        hosts: data.hosts,
        header: data.name,
        prefix: data.prefix,
        value: filledText(4000),
      }),
      errors: notFound,
      tool: { reason: 'Only a person pastes a secret into an environment' },
      cli: true,
      emits: ['updated'],
      example: {
        ...example,
        name: 'Packages',
        hosts: ['packages.example.com'],
        header: 'Authorization',
        prefix: 'Bearer ',
        value: 'secret',
      },
    },
    removeSecret: {
      ...writing,
      description: 'Remove one secret from an environment.',
      consequence: 'Removes this secret',
      effect: 'destructive',
      input: ById.extend({ secretId: id }),
      errors: notFound,
      tool: { reason: 'Only a person removes a secret from an environment' },
      cli: true,
      emits: ['updated'],
      example: { ...example, secretId: 'secret-1' },
    },
    recordMachineUse: {
      ...offeredFreely,
      ...writing,
      description: 'Note that a machine was used at a place, so that a chat can show it once.',
      consequence: null,
      input: MachineUse.omit({ id: true, at: true }).extend({ placeId: id }),
      output: MachineUse,
      errors: {},
      emits: ['machineUsed'],
      example: {
        placeId: 'project-1',
        subjectId: 'th-1',
        machine: 'A larger machine',
        why: 'The build ran out of memory',
      },
    },
    listMachineUses: {
      ...offeredAs('Looked at the machines used', 'Looking at the machines used'),
      ...reading,
      description: 'List the machines that were used at a place without anyone being asked first, newest first.',
      input: ByPlace,
      output: z.array(MachineUse),
      errors: {},
      example: { placeId: 'project-1' },
    },
    get: {
      ...offeredAs('Looked at the environment', 'Looking at the environment'),
      ...reading,
      description: 'Show one environment.',
      input: ById,
      output: Environment,
      errors: notFound,
      example,
    },
    list: {
      ...offeredAs('Looked at the environments', 'Looking at the environments'),
      ...reading,
      description: 'List the environments made in a place, last changed first.',
      input: ByPlace,
      output: z.array(Environment),
      errors: {},
      example: { placeId: 'project-1' },
    },
    remove: {
      ...offeredOnApproval('Removed a place’s environments', 'Removing a place’s environments'),
      ...writing,
      description: 'Remove every environment of a place and what it noted of machines.',
      consequence: 'Deletes every environment here',
      effect: 'destructive',
      input: ByPlace,
      output: Erased,
      errors: {},
      emits: ['removed'],
      example: { placeId: 'project-1' },
    },
  },
  events: {
    created: { description: 'An environment was made.', topic, payload: Environment },
    removed: {
      description: 'A place’s environments were removed.',
      topic,
      payload: z.object({ placeId: z.string() }),
    },
    machineUsed: {
      description: 'A machine was used at a place without anyone being asked first.',
      topic,
      payload: MachineUse,
    },
    updated: {
      description: 'An environment changed. The payload is the environment as it is now.',
      topic,
      payload: Environment,
    },
  },
})
