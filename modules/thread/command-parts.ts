import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { Thread } from './data.ts'

export const ById = z.object({ id })

export const notFound = { NOT_FOUND: { status: 404, message: 'No thread with this id' } }
export const example = { id: 'th-1' }

/** A change of one thread that answers the thread after it. */
export const changing = {
  effect: 'write',
  input: ById,
  output: Thread,
  errors: notFound,
  capability: 'thread.write',
  example,
} as const
