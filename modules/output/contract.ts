import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id } from '../fields.ts'
import { offeredAs, offeredOnApproval } from '../offered.ts'
import { newestFirst } from '../paging.ts'
import * as data from './data.ts'

const { Download, Output, OutputContent, OutputKind, Revision, summary, title, version } = data

const ByProject = z.object({ projectId: id })
const ById = z.object({ projectId: id, id })

const notFound = { NOT_FOUND: { status: 404, message: 'No output with this id in this project' } }
const notEditable = {
  ...notFound,
  NOT_EDITABLE: { status: 400, message: 'Only a doc or a page supports reading, editing, and revisions' },
}
const noVersion = {
  ...notEditable,
  VERSION_NOT_FOUND: { status: 404, message: 'No revision with this version for this output' },
}

const writing = { effect: 'write', output: Output, capability: 'output.write' } as const
const reading = { effect: 'read', input: ById, errors: notFound, capability: 'output.read' } as const
const example = { projectId: 'project-1', id: 'output-1' }
const topic = 'projects:{projectId}:outputs'

export const output = defineContract({
  name: 'output',
  description: 'A project’s library: the docs, pages, files and links that people and sessions made in it.',
  data: { Output, OutputContent, Revision, Download },
  requestIds: { keepHours: 24 },
  commands: {
    attach: {
      ...offeredAs('Attached an output', 'Attaching an output'),
      ...writing,
      description:
        'Add an output to a project’s library. A link takes `url`; a doc, file or page takes `content`, as text or as base64.',
      consequence: null,
      input: ByProject.extend({
        kind: OutputKind,
        title,
        url: z.url().optional(),
        content: z.string().optional(),
        encoding: z.enum(['utf8', 'base64']).default('utf8'),
        contentType: id.optional().describe('text/markdown for a doc, text/html for a page, else text/plain'),
        summary: summary.optional().describe('The note of the first revision'),
        threadId: id.optional().describe('A thread’s own session leaves it out'),
      }),
      errors: {
        MISSING_URL: { status: 400, message: 'A link needs a url' },
        MISSING_CONTENT: { status: 400, message: 'A doc, file, or page needs content' },
        BAD_CONTENT: { status: 400, message: 'The content isn’t valid for its encoding' },
      },
      emits: ['attached'],
      example: { projectId: 'project-1', kind: 'doc', title: 'Release notes', content: '# Release notes' },
    },
    get: {
      ...offeredAs('Looked up an output', 'Looking up an output'),
      ...reading,
      description: 'Show one output without its content.',
      output: Output,
      example,
    },
    read: {
      ...offeredAs('Read a document', 'Reading a document'),
      ...reading,
      description: 'Read a doc or page, at its latest version or an earlier one.',
      input: ById.extend({ version: version.optional() }),
      output: OutputContent,
      errors: noVersion,
      example,
    },
    update: {
      ...offeredAs('Updated a document', 'Updating a document'),
      ...writing,
      description: 'Change a doc or page. It gets a new version, and those who edit it live see the change.',
      consequence: null,
      input: ById.extend({
        title: title.optional(),
        content: z.string().optional(),
        summary: summary.optional(),
        expectedVersion: version.optional().describe('It is refused when the output changed since this version'),
        source: z
          .enum(['api', 'live'])
          .default('api')
          .describe('`live` only keeps what live editing has brought to everybody already'),
      }),
      errors: {
        ...notEditable,
        NOTHING_TO_CHANGE: { status: 400, message: 'Pass a title or content to update' },
        VERSION_CONFLICT: { status: 409, message: 'This output changed since the version you read' },
      },
      emits: ['updated'],
      example: { ...example, content: '# Release notes', expectedVersion: 1 },
    },
    revisions: {
      ...offeredAs('Listed document revisions', 'Listing document revisions'),
      ...reading,
      description: 'List the versions of a doc or page, newest first.',
      output: z.array(Revision),
      errors: notEditable,
      example,
    },
    restore: {
      ...offeredAs('Restored a document revision', 'Restoring a document revision'),
      ...writing,
      description: 'Make an earlier version of a doc or page the newest one. The whole history stays.',
      consequence: null,
      input: ById.extend({ version, summary: summary.optional() }),
      errors: noVersion,
      emits: ['updated'],
      example: { ...example, version: 1 },
    },
    list: {
      ...offeredAs('Looked at the outputs', 'Looking at the outputs'),
      ...reading,
      description: 'List the latest 200 outputs of a project or of one of its threads, newest first.',
      input: ByProject.extend({ threadId: id.optional(), before: newestFirst.before }),
      output: z.array(Output),
      errors: {},
      example: { projectId: 'project-1' },
    },
    remove: {
      ...offeredOnApproval('Removed a library', 'Removing a library'),
      ...writing,
      description: 'Remove everything that a project’s library holds.',
      consequence: 'Deletes everything in this library',
      effect: 'destructive',
      input: ByProject,
      output: Erased,
      errors: {},
      emits: ['removed'],
      example: { projectId: 'project-1' },
    },
    link: {
      ...offeredAs('Got a link to an output', 'Getting a link to an output'),
      ...reading,
      description: 'Get a short-lived address under which a person opens an output.',
      output: Download,
      example,
    },
  },
  events: {
    attached: { description: 'An output joined the library.', topic, payload: Output },
    updated: { description: 'A doc or page was changed or restored.', topic, payload: Output },
    removed: { description: 'A project’s library was removed.', topic, payload: z.object({ projectId: z.string() }) },
  },
})
