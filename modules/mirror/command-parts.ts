import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { branchName, Mirror } from './data.ts'

export const ByPlace = z.object({ placeId: id })

/** One mirror of a place, picked where it has several. */
export const ByMirror = ByPlace.extend({ id: id.optional(), theirs: id.optional() })
export const ByBranch = ByMirror.extend({ branch: branchName })

export const changing = { effect: 'write', output: Mirror, capability: 'mirror.write' } as const
export const notFound = { NOT_FOUND: { status: 404, message: 'This project has no mirror' } }
export const example = { placeId: 'project-1' }
