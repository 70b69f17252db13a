import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, Erased, id, trimmedText } from '../fields.ts'
import { offeredAs, offeredOnApproval } from '../offered.ts'
import { Begun, Download, File, FileExcerpt, FileHit, fileStates, Upload } from './data.ts'

const ByPlace = z.object({ placeId: id })
const ByFile = z.object({ placeId: id, id })

const notFound = { NOT_FOUND: { status: 404, message: 'No file with this id in this place' } }
const notYours = { ...notFound, NOT_YOURS: { status: 403, message: 'Only the one who added it does this' } }
const notServed = {
  ...notFound,
  NOT_READY: { status: 409, message: 'The file isn’t uploaded yet' },
  REMOVED: { status: 410, message: 'This file was removed' },
}

const reads = { effect: 'read', capability: 'file.read' } as const
const writes = { effect: 'write', capability: 'file.write' } as const
const removes = { effect: 'destructive', capability: 'file.write' } as const
const example = { placeId: 'project-1', id: 'file-1' }
const topic = 'places:{placeId}:files'

export const file = defineContract({
  name: 'file',
  description: 'The files that were uploaded or made in a place.',
  data: { File, Upload, Begun, Download, FileExcerpt, FileHit },
  states: {
    record: 'File',
    field: 'state',
    list: fileStates,
    initial: 'uploading',
    moves: {
      complete: { from: ['uploading'], to: 'ready' },
      remove: { from: ['uploading', 'ready'], to: 'removed' },
    },
  },
  requestIds: { keepHours: 24 },
  commands: {
    begin: {
      ...writes,
      ...offeredAs('Began adding a file', 'Adding a file'),
      description: 'Start adding a file to a place. The answer says where to send its bytes.',
      consequence: null,
      input: z.object({ placeId: id, name: trimmedText(200), contentType: trimmedText(200), size: count }),
      output: Begun,
      errors: {},
      example: { placeId: 'project-1', name: 'plan.txt', contentType: 'text/plain', size: 5 },
    },
    complete: {
      ...writes,
      ...offeredAs('Finished adding a file', 'Finishing a file'),
      description: 'Say that a file’s bytes are uploaded. They are compared with what was named at the start.',
      consequence: null,
      input: ByFile,
      output: File,
      errors: {
        ...notYours,
        NOT_UPLOADED: { status: 409, message: 'The bytes aren’t there yet' },
        MISMATCH: {
          status: 409,
          message: 'The stored bytes don’t match the size or type named at begin. They were deleted, so upload again',
        },
      },
      move: 'complete',
      emits: ['added'],
      example,
    },
    get: {
      ...reads,
      ...offeredAs('Read a file', 'Reading a file'),
      description: 'Show one file’s record, also of one that was removed.',
      input: ByFile,
      output: File,
      errors: notFound,
      example,
    },
    list: {
      ...reads,
      ...offeredAs('Looked at the files', 'Looking at the files'),
      description: 'List a place’s ready files, newest first.',
      input: z.object({ placeId: id, limit: z.int().min(1).max(200).optional() }),
      output: z.array(File),
      errors: {},
      example: { placeId: 'project-1' },
    },
    link: {
      ...reads,
      ...offeredAs('Got a file download link', 'Getting a file download link'),
      description: 'Give a short-lived address that serves one file to whoever holds it.',
      input: ByFile,
      output: Download,
      errors: notServed,
      example,
    },
    read: {
      ...reads,
      ...offeredAs('Read a file’s contents', 'Reading a file’s contents'),
      description: 'Read a slice of a text file. Pass `next` as `offset` to read on.',
      input: z.object({
        ...ByFile.shape,
        offset: count.optional(),
        limit: z.int().min(1).max(64_000).optional(),
      }),
      output: FileExcerpt,
      errors: { ...notServed, NOT_TEXT: { status: 415, message: 'This file isn’t readable as UTF-8 text' } },
      example,
    },
    search: {
      ...reads,
      ...offeredAs('Searched the files', 'Searching the files'),
      description: 'Find a place’s ready files by their name or text.',
      input: z.object({ placeId: id, query: trimmedText(200), limit: z.int().min(1).max(50).optional() }),
      output: z.array(FileHit),
      errors: {},
      example: { placeId: 'project-1', query: 'plan' },
    },
    remove: {
      ...removes,
      ...offeredOnApproval('Removed a file', 'Removing a file'),
      description: 'Remove a file. Nothing serves it any more; its record stays, and its bytes go after a week.',
      consequence: 'Deletes this file',
      input: ByFile,
      output: File,
      errors: notYours,
      move: 'remove',
      emits: ['removed'],
      example,
    },
    removeAll: {
      ...removes,
      ...offeredOnApproval('Removed a place’s files', 'Removing a place’s files'),
      description: 'Remove everything that a place holds, with its records.',
      consequence: 'Deletes every file here',
      input: ByPlace,
      output: Erased,
      errors: {},
      emits: ['allRemoved'],
      example: { placeId: 'project-1' },
    },
  },
  events: {
    allRemoved: { description: 'All files of a place were removed.', topic, payload: ByPlace },
    added: { description: 'A file is ready for the first time.', topic, payload: File },
    removed: { description: 'A file was removed.', topic, payload: File },
  },
})
