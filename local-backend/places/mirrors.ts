import { mirror } from '#modules/mirror/contract.ts'
import { recordsOf } from '../records/records.ts'

/** A project has one mirror at a time. Linked anew, it takes the place of the one that was unlinked. */
export const mirrors = recordsOf(mirror, 'Mirror', { by: ['placeId'] })
