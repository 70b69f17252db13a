import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id, textUpTo } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { Address, Dropped, Entry, Summary, text } from './data.ts'

const WEEK_MS = 7 * 24 * 3_600_000

const notFound = { NOT_FOUND: { status: 404, message: 'No live scratchpad entry with this key' } }
const writing = { effect: 'write', consequence: null, capability: 'scratchpad.write' } as const
const reading = { effect: 'read', capability: 'scratchpad.read' } as const
const topic = 'places:{placeId}:scratchpad'
const example = { placeId: 'project-1', key: 'build/status' }

export const scratchpad = defineContract({
  name: 'scratchpad',
  description: 'Short-lived notes that the workers and coordinators of a place share.',
  data: { Summary, Entry, Dropped },
  requestIds: { keepHours: 24 },
  commands: {
    write: {
      ...offeredAs('Wrote to the scratchpad', 'Writing to the scratchpad'),
      ...writing,
      description: 'Write the entry under a key, or replace it. It lives for 24 hours unless `ttlMs` says else.',
      input: Address.extend({ text, ttlMs: z.int().check(z.gte(1), z.lte(WEEK_MS)).optional() }),
      output: Entry,
      errors: {
        FULL: {
          status: 409,
          message: 'The scratchpad is full. Drop or clear entries before writing another.',
        },
      },
      emits: ['written'],
      example: { ...example, text: 'green' },
    },
    read: {
      ...offeredAs('Read from the scratchpad', 'Reading from the scratchpad'),
      ...reading,
      description: 'Read one entry.',
      input: Address,
      output: Entry,
      errors: notFound,
      example,
    },
    list: {
      ...offeredAs('Listed the scratchpad', 'Listing the scratchpad'),
      ...reading,
      description: 'List a place’s entries without their texts, newest first.',
      input: z.object({ placeId: id, prefix: textUpTo(200).optional().describe('What their keys begin with') }),
      output: z.array(Summary),
      errors: {},
      example: { placeId: 'project-1', prefix: 'build/' },
    },
    drop: {
      ...offeredAs('Dropped a scratchpad entry', 'Dropping a scratchpad entry'),
      ...writing,
      description: 'Delete one entry.',
      input: Address,
      output: Dropped,
      errors: notFound,
      emits: ['dropped'],
      example,
    },
    clear: {
      ...offeredAs('Cleared the scratchpad', 'Clearing the scratchpad'),
      ...writing,
      description: 'Delete every entry of a place.',
      input: z.object({ placeId: id }),
      output: Erased,
      errors: {},
      emits: ['cleared'],
      example: { placeId: 'project-1' },
    },
  },
  events: {
    written: { description: 'An entry was written or replaced.', topic, payload: Entry },
    dropped: { description: 'An entry was deleted.', topic, payload: Dropped },
    cleared: { description: 'A place’s scratchpad was cleared.', topic, payload: z.object({ placeId: id }) },
  },
})
