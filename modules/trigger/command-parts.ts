import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { Trigger } from './data.ts'

export const ById = z.object({ id })

export const changing = { effect: 'write', output: Trigger, capability: 'trigger.write' } as const
export const notFound = { NOT_FOUND: { status: 404, message: 'No trigger with this id' } }
export const example = { id: 'trigger-1' }
