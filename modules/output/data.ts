import { z } from '#core/zod.ts'
import { count, dateTime, trimmedText } from '../fields.ts'

export const OutputKind = z.enum(['file', 'link', 'page', 'doc'])
export const EditableKind = z.enum(['doc', 'page'])
export const title = trimmedText(200)
export const summary = trimmedText(240)
export const version = z.int().min(1)

const text = z.string()
const sessionId = text.optional().describe('The session that wrote it, such as `thread:th-1`')

/** Something made in a project. */
export type Output = z.output<typeof Output>
export const Output = z.object({
  id: text,
  projectId: text,
  kind: OutputKind,
  title: text,
  url: text.optional().describe('Where a link points'),
  size: count.optional().describe('In bytes. A link has none'),
  contentType: text.optional(),
  sessionId,
  threadId: text.optional().describe('The thread that it was made in'),
  version: version.describe('It grows with each change of a doc or page'),
  createdBy: text,
  createdAt: dateTime,
  updatedBy: text,
  updatedAt: dateTime,
})

/** A doc or page at one version. */
export type OutputContent = z.output<typeof OutputContent>
export const OutputContent = z.object({
  id: text,
  projectId: text,
  kind: EditableKind,
  title: text,
  content: text.describe('Markdown for a doc, HTML for a page'),
  contentType: text,
  version,
  summary: text.optional(),
  editedBy: text,
  sessionId,
  updatedAt: dateTime,
})

export type Revision = z.output<typeof Revision>
export const Revision = z.object({
  version,
  title: text,
  summary: text.optional(),
  editedBy: text,
  sessionId,
  createdAt: dateTime,
  size: count,
})

export const Download = z.object({
  path: text.describe('An address on the backend’s host that works for a short time. For a link, its own'),
  expiresAt: dateTime.optional(),
})
