import { z } from '#core/zod.ts'
import { defineContract } from '#core/contract.ts'
import { recordsSpec } from '#core/records-spec.ts'

const cardSchema = z.object({
  id: z.string(),
  projectId: z.string(),
  title: z.string(),
  updatedAt: z.number(),
})
export type Card = z.infer<typeof cardSchema>

const topic = 'projects:{projectId}:cards'
const event = { description: 'A card changed.', topic, payload: cardSchema }
const TAKEN = { status: 409, message: 'This title is taken.' }

export const card = defineContract({
  name: 'card',
  description: 'Cards of a project.',
  data: { Card: cardSchema },
  requestIds: { keepHours: 24 },
  commands: {
    get: {
      description: 'Reads a card.',
      effect: 'read',
      input: z.object({ projectId: z.string(), id: z.string() }),
      output: cardSchema,
      errors: {},
    },
    list: {
      description: 'Reads the cards of a project.',
      effect: 'read',
      input: z.object({ projectId: z.string(), limit: z.number().optional() }),
      output: z.array(cardSchema),
      errors: {},
    },
    rename: {
      description: 'Gives a card a title.',
      effect: 'write',
      consequence: null,
      input: z.object({ id: z.string(), title: z.string() }),
      output: cardSchema,
      errors: { TAKEN },
    },
    create: {
      description: 'Makes a card.',
      effect: 'write',
      consequence: null,
      input: z.object({ projectId: z.string(), title: z.string() }),
      output: cardSchema,
      errors: { TAKEN },
    },
    remove: {
      description: 'Removes a card.',
      effect: 'destructive',
      consequence: null,
      input: z.object({ id: z.string() }),
      output: z.object({ id: z.string() }),
      errors: {},
    },
  },
  events: {
    created: event,
    updated: event,
    moved: { ...event, payload: cardSchema.extend({ from: z.string() }) },
    removed: { ...event, payload: z.object({ id: z.string(), projectId: z.string() }) },
  },
})

export const cardRecords = recordsSpec(card, {
  records: {
    Card: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { projectId: 'projectId', id: 'id' }, list: { projectId: 'projectId' } },
      upserts: ['created', 'updated', 'moved'],
      removes: ['removed'],
    },
  },
  commands: {
    create: { answers: 'Card' },
    rename: {
      answers: 'Card',
      optimistic: ({ id, title }, { Card }) => Card?.update(id, row => void (row.title = title)),
    },
    remove: { removes: 'Card', direct: true },
  },
  views: {
    list: { events: ['created', 'updated', 'removed'], commands: ['create', 'rename'] },
  },
})
