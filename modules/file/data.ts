import { z } from '#core/zod.ts'
import { count, dateTime } from '../fields.ts'

export const fileStates = ['uploading', 'ready', 'removed'] as const

export type File = z.output<typeof File>
export const File = z.object({
  id: z.string(),
  placeId: z.string().describe('Where it was added, such as `channel:c-1` or a project’s id'),
  name: z.string(),
  contentType: z.string().describe('As named at the start. It is always served with it, as a download'),
  size: count.describe('In bytes'),
  state: z.enum(fileStates),
  createdBy: z.string(),
  createdAt: dateTime,
  readyAt: dateTime.optional(),
  removedAt: dateTime.optional(),
})

const path = z.string().describe('A signed address on the backend’s own host')

export const Upload = z.object({
  path,
  method: z.literal('PUT').describe('With exactly as many bytes as the file’s size'),
  expiresAt: dateTime,
})

export const Begun = z.object({ file: File, upload: Upload })

export const Download = z.object({ path, expiresAt: dateTime })

/** A slice of a text file. */
export const FileExcerpt = z.object({
  id: z.string(),
  name: z.string(),
  contentType: z.string(),
  text: z.string(),
  offset: count,
  next: count.optional().describe('The offset to read on from. Absent at the end'),
  totalLength: count,
})

export const FileHit = z.object({ file: File, snippet: z.string().describe('The text around the match') })
