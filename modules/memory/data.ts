import { z } from '#core/zod.ts'
import { dateTime, id } from '../fields.ts'

export const memoryKinds = ['user', 'feedback', 'project', 'reference'] as const

export type MemoryKind = z.output<typeof MemoryKind>
export const MemoryKind = z
  .enum(memoryKinds)
  .describe('About a person, how they like to work, the work itself, or a pointer to somewhere else')

/** An entry's key in its place. */
export const name = id

/** One line of a place's index. */
export type Summary = z.output<typeof Summary>
export const Summary = z.object({
  id: z.string(),
  placeId: id,
  name,
  description: z.string().describe('One line that says what it holds'),
  type: MemoryKind,
  updatedAt: dateTime,
  writtenBy: z.string().describe('The person or bot that it was written for'),
  writtenVia: z
    .string()
    .optional()
    .describe('The session that wrote it, such as `thread:th-1`. Absent for a person’s own'),
})

export type Entry = z.output<typeof Entry>
export const Entry = Summary.extend({
  text: z.string(),
  writtenAt: dateTime.describe('When the text became what it is'),
})

export const Removed = z.object({ id: z.string(), placeId: id, name, removedBy: z.string(), removedAt: dateTime })

export const MemoryHit = z.object({ entry: Summary, snippet: z.string() })
