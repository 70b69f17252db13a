import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, trimmedText } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { Entry, MemoryHit, MemoryKind, name, Removed, Summary } from './data.ts'

const ByName = z.object({ placeId: id, name })
const notFound = { NOT_FOUND: { status: 404, message: 'This place has no entry with this name' } }

const reads = { effect: 'read', capability: 'memory.read' } as const
const writes = { effect: 'write', capability: 'memory.write' } as const
const example = { placeId: 'project-1', name: 'release-day' }
const topic = 'places:{placeId}:memory'

export const memory = defineContract({
  name: 'memory',
  description: 'What a place remembers: small named entries that later sessions read.',
  data: { Summary, Entry, Removed, MemoryHit },
  requestIds: { keepHours: 24 },
  commands: {
    write: {
      ...writes,
      ...offeredAs('Saved to memory', 'Saving to memory'),
      description: 'Write an entry, in place of the one with this name. The same again changes nothing.',
      consequence: null,
      input: z.object({ placeId: id, name, description: z.string(), type: MemoryKind, text: z.string() }),
      output: Entry,
      errors: {
        INDEX_FULL: { status: 409, message: 'The index is full. Remove an entry before adding another.' },
      },
      emits: ['written'],
      example: { ...example, description: 'When releases go out', type: 'project', text: 'On Thursdays.' },
    },
    read: {
      ...reads,
      ...offeredAs('Read a memory entry', 'Reading a memory entry'),
      description: 'Open one entry by its name.',
      input: ByName,
      output: Entry,
      errors: notFound,
      example,
    },
    list: {
      ...reads,
      ...offeredAs('Looked at its memory', 'Looking at its memory'),
      description: 'List a place’s entries without their text, newest first.',
      input: z.object({ placeId: id }),
      output: z.array(Summary),
      errors: {},
      example: { placeId: 'project-1' },
    },
    search: {
      ...reads,
      ...offeredAs('Searched memory', 'Searching memory'),
      description: 'Find entries by their names, descriptions and texts.',
      input: z.object({
        placeId: id,
        query: trimmedText(200),
        type: MemoryKind.optional(),
        limit: z.int().min(1).max(50).optional(),
      }),
      output: z.array(MemoryHit),
      errors: {},
      example: { placeId: 'project-1', query: 'release' },
    },
    remove: {
      ...writes,
      ...offeredAs('Removed a memory entry', 'Removing a memory entry'),
      description: 'Remove an entry.',
      consequence: 'Deletes this memory',
      input: ByName,
      output: Removed,
      errors: notFound,
      emits: ['removed'],
      example,
    },
  },
  events: {
    written: { description: 'An entry was made or changed.', topic, payload: Entry },
    removed: { description: 'An entry was removed.', topic, payload: Removed },
  },
})
