import { z } from '#core/zod.ts'

const MAX_STORED_CHARS = 131_072

const name = z.string().regex(/^[A-Za-z]\w{0,59}$/)

const projectLocation = z.strictObject({
  selected: z
    .string()
    .regex(/^[\w.:/-]{1,160}$/)
    .nullable(),
  view: z.enum(['graph', 'details', 'data', 'surface']),
  surface: z.enum(['@draft', '@node', '@generate']).or(name).optional(),
  returnTo: name.optional(),
  page: z.enum(['data', 'releases', 'activity', 'details']),
})

/** Where somebody stands in a project's infrastructure designer. */
export type ProjectLocation = Readonly<z.output<typeof projectLocation>>

export const defaultProjectLocation: ProjectLocation = { selected: null, view: 'graph', page: 'data' }

/** Under this key a person's drafts hold what the person last saw of a project. */
export const projectLocationKey = (viewerId: string, projectId: string, key: string): string =>
  `project-location:v1:${JSON.stringify([viewerId, projectId, key])}`

export function parseProjectLocation(stored: string): ProjectLocation {
  if (stored.length > MAX_STORED_CHARS) return defaultProjectLocation
  try {
    return projectLocation.parse(JSON.parse(stored))
  } catch {
    return defaultProjectLocation // written by another version
  }
}
