import type { Dirent } from 'node:fs'
import { readdir, readFile, stat } from 'node:fs/promises'
import { isAbsolute, resolve } from 'node:path'
import { inside, realFolders, realPath, TO_READ } from '../allowed-folders.ts'
import type { FolderCall, FolderEntry, FolderRefused, FolderResult } from './contract.ts'

/** Lists a folder or reads a file, when it lies in a granted folder both as written and where its links lead. */
export async function runFolderCall({ kind, path }: FolderCall, grants: readonly string[]): Promise<FolderResult> {
  const holds = (folder: string) => inside(folder, resolve(path))
  if (!isAbsolute(path) || !grants.filter(isAbsolute).some(holds)) return refused('outside-grants')
  const real = await realPath(path)
  if (!real) return refused('not-found')
  if (!(await realFolders(grants)).some(folder => inside(folder, real))) return refused('outside-grants')

  try {
    return kind === 'list' ? await list(real) : await read(real)
  } catch {
    return refused('unreadable')
  }
}

async function list(path: string): Promise<FolderResult> {
  if (!(await stat(path)).isDirectory()) return refused('not-a-folder')
  const entries = await readdir(path, { withFileTypes: true })
  return { ok: true, entries: entries.map(entry => ({ name: entry.name, kind: kindOf(entry) })) }
}

async function read(path: string): Promise<FolderResult> {
  if (!(await stat(path)).isFile()) return refused('not-a-file')
  return { ok: true, text: await readFile(path, { encoding: 'utf8', flag: TO_READ }) }
}

function kindOf(entry: Dirent): FolderEntry['kind'] {
  if (entry.isSymbolicLink()) return 'link'
  if (entry.isDirectory()) return 'folder'
  return entry.isFile() ? 'file' : 'other'
}

const refused = (problem: FolderRefused['problem']): FolderRefused => ({ ok: false, problem })
