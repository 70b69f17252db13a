import { mkdirSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { application } from './application.ts'
import { commandLine } from './command-line.ts'

const set = new Map<string, string>()

export function getPath(name: string): string {
  const path = set.get(name) ?? PATHS[name]?.()
  if (!path) throw new Error(`Failed to get '${name}' path`)
  if (name === 'userData') mkdirSync(path, { recursive: true })
  return path
}

export function setPath(name: string, path: string): void {
  if (!PATHS[name]) throw new Error(`Failed to set path '${name}'`)
  set.set(name, resolve(path))
}

const home = (folder: string) => () => join(homedir(), folder)

const PATHS: Record<string, () => string> = {
  home: homedir,
  appData: settingsFolder,
  userData: () => commandLine.getSwitchValue('user-data-dir') || join(getPath('appData'), application().name),
  sessionData: () => getPath('userData'),
  crashDumps: () => join(getPath('userData'), 'Crashpad'),
  logs: () => join(getPath('userData'), 'logs'),
  temp: tmpdir,
  exe: () => process.execPath,
  desktop: home('Desktop'),
  documents: home('Documents'),
  downloads: () => process.env.XDG_DOWNLOAD_DIR ?? join(homedir(), 'Downloads'),
}

function settingsFolder(): string {
  const { STANDIN_SCRATCH, XDG_CONFIG_HOME, APPDATA } = process.env
  if (STANDIN_SCRATCH) return join(STANDIN_SCRATCH, String(process.pid))
  if (XDG_CONFIG_HOME) return XDG_CONFIG_HOME
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support')
  return APPDATA ?? join(homedir(), '.config')
}
