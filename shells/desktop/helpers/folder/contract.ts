import { z } from '#core/zod.ts'

export type FolderCall = z.output<typeof folderCall>
export const folderCall = z.object({ kind: z.enum(['list', 'read']), path: z.string() })

/** What the main process sends. Only what lies in a granted folder is shown. */
export const folderRequest = z.object({ id: z.string(), grants: z.array(z.string()), call: folderCall })

export type FolderEntry = z.output<typeof folderEntry>
export const folderEntry = z.object({ name: z.string(), kind: z.enum(['file', 'folder', 'link', 'other']) })

export type FolderListed = z.output<typeof folderListed>
export const folderListed = z.object({ ok: z.literal(true), entries: z.array(folderEntry) })

export type FileRead = z.output<typeof fileRead>
export const fileRead = z.object({ ok: z.literal(true), text: z.string() })

export type FolderRefused = z.output<typeof folderRefused>
export const folderRefused = z.object({
  ok: z.literal(false),
  problem: z.enum([
    'outside-grants',
    'not-found',
    'not-a-folder',
    'not-a-file',
    'unreadable',
    'helper-stopped',
    'bad-reply',
  ]),
})

export type FolderResult = z.output<typeof folderResult>
export const folderResult = z.union([folderListed, fileRead, folderRefused])

/** What the helper answers. */
export const folderReply = z.object({ id: z.string(), result: folderResult })
