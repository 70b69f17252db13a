import { z } from '#core/zod.ts'
import { count, dateTime, filledText, trimmedText, trimmedTextUpTo } from '../fields.ts'
import { TemplateSetup } from './template-setup.ts'

/** Of projects, their members, templates and scopes. */
export const projectId = filledText(200)
export const projectName = trimmedText(100)
export const templateDescription = trimmedTextUpTo(500)

export const kind = z.enum(['person', 'bot'])
export const rights = z.array(z.enum(['read', 'write'])).min(1)
export type Member = z.output<typeof Member>
export const Member = z.object({ id: projectId, kind, rights })

export type Project = z.output<typeof Project>
export const Project = z.object({
  id: projectId,
  name: projectName,
  slug: z
    .string()
    .check(z.minLength(1), z.maxLength(60), z.regex(/^[a-z0-9]+(?:-[a-z0-9]+)*$/))
    .describe('The short form for links. A new name doesn’t change it'),
  state: z.enum(['active', 'archived']),
  source: z.enum(['module', 'feed']).describe('Made here, or kept in step with another system'),
  members: z.array(Member),
  version: count,
  createdBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

/** `project` is as it is after the change. */
export const Membership = z.object({ projectId, memberId: projectId, project: Project })

export type ProjectTemplate = z.output<typeof ProjectTemplate>
export const ProjectTemplate = z.object({
  id: projectId,
  scopeId: projectId.describe('Where the template belongs, such as `server:s-1`'),
  name: projectName,
  description: templateDescription,
  sourceProjectId: projectId.optional().describe('The project the setup was taken from'),
  setup: TemplateSetup,
  createdBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export const TemplateRemoved = z.object({
  id: projectId,
  scopeId: projectId,
  removedBy: z.string(),
  removedAt: dateTime,
})
