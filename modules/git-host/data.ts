import { z } from '#core/zod.ts'
import { dateTime, id } from '../fields.ts'

/** An owner or a name that would lead elsewhere in a path. */
const NO_PARENT_PATHS = /^(?!\.{1,2}(?:\/|$))(?!.*\/\.{1,2}$)/

export type Repository = z.output<typeof Repository>
export const Repository = z
  .object({
    host: z.enum(['github', 'artifacts']).describe('GitHub, or the store that the service keeps itself'),
    name: z
      .string()
      .check(z.regex(/^[\w.-]+(?:\/[\w.-]+)?$/), z.regex(NO_PARENT_PATHS, 'No parent paths'))
      .describe('On GitHub `owner/name`, in the own store its name alone'),
    via: id.optional().describe('The connection that reaches it, such as the server for which the GitHub App is there'),
  })
  .check(
    z.refine(({ host, name }) => host !== 'github' || name.includes('/'), 'A GitHub repository’s name is owner/name'),
  )

/** What opens a repository for a short time. No command answers it. */
export const Credential = z.object({ token: id, expiresAt: dateTime })

/** One repository that can be linked. */
export const Choice = z.object({
  name: z
    .string()
    .check(z.regex(/^[\w.-]+\/[\w.-]+$/), z.regex(NO_PARENT_PATHS, 'No parent paths'))
    .describe('`owner/name`'),
  private: z.boolean(),
})
