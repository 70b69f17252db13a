import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { Instruction, written } from './data.ts'

const ById = z.object({ id })
const Written = z.object(written)

const notFound = { NOT_FOUND: { status: 404, message: 'No instruction with this id' } }

const tellsAll = 'Tells all threads here what to do'
const writing = { effect: 'write', output: Instruction, capability: 'instructions.write' } as const
const reading = { effect: 'read', capability: 'instructions.read' } as const
const example = { id: 'instruction-1' }
const topic = ['instructions:{id}', 'members:{createdBy}:instructions'] as const

export const instructions = defineContract({
  name: 'instructions',
  description: 'Standing instructions that reach the sessions of every place they are attached to.',
  data: { Instruction },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...offeredAs('Wrote an instruction', 'Writing an instruction'),
      ...writing,
      description: 'Write an instruction. It reaches no session until it is attached to a place.',
      consequence: tellsAll,
      input: Written.partial({ position: true }),
      errors: { ALREADY_CREATED: { status: 409, message: 'This owner already holds an instruction' } },
      emits: ['created'],
      example: { title: 'Tone', text: 'Write short sentences.' },
    },
    update: {
      ...offeredAs('Changed an instruction', 'Changing an instruction'),
      ...writing,
      description: 'Change an instruction. Sessions read it anew at their next step.',
      consequence: tellsAll,
      input: Written.partial().extend({ id }),
      errors: notFound,
      emits: ['updated'],
      example: { ...example, text: 'Write short, plain sentences.' },
    },
    get: {
      ...offeredAs('Read an instruction', 'Reading an instruction'),
      ...reading,
      description: 'Show one instruction.',
      input: ById,
      output: Instruction,
      errors: notFound,
      example,
    },
    list: {
      ...offeredFreely,
      ...reading,
      description: 'List the instructions that the caller wrote, last changed first.',
      input: z.object({}),
      output: z.array(Instruction),
      errors: {},
      example: {},
    },
    remove: {
      ...offeredOnApproval('Deleted an instruction', 'Deleting an instruction'),
      ...writing,
      description: 'Delete an instruction. Places that it is still attached to skip it.',
      consequence: 'Deletes this instruction',
      effect: 'destructive',
      input: ById,
      errors: notFound,
      emits: ['removed'],
      example,
    },
  },
  events: {
    created: { description: 'An instruction was written.', topic, payload: Instruction },
    updated: { description: 'An instruction changed.', topic, payload: Instruction },
    removed: { description: 'An instruction was deleted. The payload is as it was.', topic, payload: Instruction },
  },
})
