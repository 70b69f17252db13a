import { z } from '#core/zod.ts'
import { id } from './fields.ts'

/** What a paged list takes. `cursor` is the `next` of the page before. */
export const paging = ({ limit, max }: { limit: number; max: number }) => ({
  cursor: id.optional(),
  limit: z.int().check(z.gte(1), z.lte(max)).default(limit),
})

const next = z.string().optional().describe('Pass it as `cursor` to read the next page. Absent on the last page')

/** What a paged list answers. */
export const pageOf = <Item extends z.ZodType>(item: Item) => z.object({ items: z.array(item), next })

/** The refusal that every paged list shares. */
export const invalidCursor = {
  INVALID_CURSOR: { status: 400, message: 'This cursor didn’t come from a page of this list' },
}

/** What a list takes that answers its rows alone, newest first. 50 are read when no limit is given. */
export const newestFirst = {
  limit: z.int().check(z.gte(1), z.lte(200)).optional(),
  before: id.optional().describe('The id of the oldest row that the caller already has'),
}

/** The same, where the place in the list is also the time of the row. */
export const newestFirstByTime = {
  ...newestFirst,
  before: id.optional().describe('`<time>|<id>` of the oldest row that the caller already has'),
}
