import { randomUUID } from 'node:crypto'
import {
  folderReply,
  type FileRead,
  type FolderCall,
  type FolderListed,
  type FolderRefused,
  type FolderResult,
} from '../helpers/folder/contract.ts'
import { superviseHelper } from './helper-process.ts'

/** Shows what is in the folders of this computer that were granted. Their paths are absolute. */
export type FolderHelper = {
  list(path: string): Promise<FolderListed | FolderRefused>
  read(path: string): Promise<FileRead | FolderRefused>
  stop(): void
}

type FolderHelperOptions = {
  readonly start: () => Electron.UtilityProcess
  /** Asked anew for every call. */
  readonly grants: () => readonly string[]
}

export function superviseFolderHelper({ start, grants }: FolderHelperOptions): FolderHelper {
  const helper = superviseHelper<FolderResult>({
    start,
    readReply(message) {
      const reply = folderReply.safeParse(message).data
      return reply && { id: reply.id, answer: reply.result }
    },
    stopped: { ok: false, problem: 'helper-stopped' },
  })
  const ask = (call: FolderCall) => {
    const id = randomUUID()
    return helper.ask(id, { id, grants: grants(), call })
  }
  return {
    async list(path) {
      const result = await ask({ kind: 'list', path })
      return 'text' in result ? BAD_REPLY : result
    },
    async read(path) {
      const result = await ask({ kind: 'read', path })
      return 'entries' in result ? BAD_REPLY : result
    },
    stop: () => helper.stop(),
  }
}

const BAD_REPLY = { ok: false, problem: 'bad-reply' } as const
