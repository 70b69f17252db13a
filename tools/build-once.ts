import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { dirname, isAbsolute, join, relative, resolve } from 'node:path'
import type { InlineConfig, Plugin } from 'vite'
import { rename } from '../app/runtime/rename.ts'

type Stamp = {
  readonly given: string
  /** When each file was last changed. A later time alone wouldn't tell: an archive brings its own. */
  readonly files: Readonly<Record<string, number>>
}

/**
 * Builds into the folder and tells so, unless nothing has changed since the last time. A new build appears whole, also
 * to those who run the old one.
 */
export async function buildOnce(
  outDir: string,
  /** What the build depends on, apart from its sources. */
  settings: unknown,
  configure: (draft: string) => InlineConfig | Promise<InlineConfig>,
): Promise<boolean> {
  const given = JSON.stringify([settings, Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))])
  if (isFresh(outDir, given)) return false
  mkdirSync(dirname(outDir), { recursive: true })
  accessSync(dirname(outDir), constants.W_OK) // the bundler would ask people to report it
  const { build } = await import('vite') // takes longer than all the rest when there is nothing to do
  const draft = `${outDir}.${process.pid}`
  const config = await configure(resolve(draft))
  const files: Record<string, number> = {}
  /** What changes after it was read counts as changed. */
  const note = (file: string) => {
    const time = changedAt(file)
    if (time) files[relative('.', file)] ??= time // a copy of the project has files of its own
  }
  for (const file of [...readdirSync('tools').map(name => join('tools', name)), 'package-lock.json']) note(file)
  const noteRead = (): Plugin => ({
    name: 'note-read',
    enforce: 'pre',
    load: id => sources(id).forEach(note),
  })
  // Workers are built by themselves.
  const worker = { ...config.worker, plugins: () => [noteRead()] }
  await build({ ...config, worker, plugins: [noteRead(), config.plugins] })
  const stamp: Stamp = { given, files }
  replace(outDir, draft)
  writeFileSync(stampOf(outDir), JSON.stringify(stamp))
  return true
}

/** Beside the folder: what lies in it may be signed and shipped. */
const stampOf = (outDir: string) => `${outDir}.made-from.json`

function isFresh(outDir: string, given: string): boolean {
  const file = stampOf(outDir)
  if (!existsSync(file) || !existsSync(outDir)) return false
  const stamp: Stamp = JSON.parse(readFileSync(file, 'utf8'))
  return stamp.given === given && Object.entries(stamp.files).every(([source, time]) => changedAt(source) === time)
}

const changedAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs

/** The project's own files behind a module of the build. Packages change only with the lock file. */
function sources(id: string): string[] {
  const file = id.replace(/\?.*/, '')
  if (!isAbsolute(file) || file.includes('node_modules')) return []
  return file.endsWith('.css') ? withImports(file) : [file]
}

/** The build names only the style sheets that a module imports, not those that a sheet does. */
function withImports(sheet: string): string[] {
  const imports = readFileSync(sheet, 'utf8').matchAll(/@import '(\.[^']+)'/g)
  return [sheet, ...Array.from(imports, ([, path = '']) => withImports(resolve(dirname(sheet), path))).flat()]
}

function replace(outDir: string, draft: string): void {
  const old = `${draft}.old`
  if (existsSync(outDir)) rename(outDir, old)
  try {
    rename(draft, outDir)
  } catch (error) {
    if (!existsSync(outDir)) throw error
    rmSync(draft, { recursive: true }) // another process has just put the same there
  }
  rmSync(old, { recursive: true, force: true })
}
