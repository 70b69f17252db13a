import { z } from '#core/zod.ts'
import { id } from '../fields.ts'

/** What a command on one card takes. */
export const onCard = <Fields extends z.core.$ZodLooseShape>(fields: Fields) =>
  z.object({ projectId: id, id, ...fields })
export const ByCard = z.object({ projectId: id, id })
export const ByProject = z.object({ projectId: id })

export const notFound = { NOT_FOUND: { status: 404, message: 'No card with this id in this project' } }

export const example = { projectId: 'project-1', id: 'card-1' }
