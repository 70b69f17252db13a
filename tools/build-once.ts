import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname, isAbsolute, join, relative, resolve } from 'node:path'
import type { InlineConfig, Plugin } from 'vite'
import { rename } from '../app/runtime/rename.ts'

type Stamp = { readonly begun: number; readonly given: string; readonly files: readonly string[] }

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
  const { build } = await import('vite') // takes longer than all the rest when there is nothing to do
  const begun = Date.now()
  const draft = `${outDir}.${process.pid}`
  const config = await configure(resolve(draft))
  const read = new Set<string>()
  const noteRead = (): Plugin => ({
    name: 'note-read',
    enforce: 'pre',
    load: id => void read.add(id.replace(/\?.*/, '')),
  })
  // Workers are built by themselves.
  const worker = { ...config.worker, plugins: () => [noteRead()] }
  await build({ ...config, worker, plugins: [noteRead(), config.plugins] })
  const tools = readdirSync('tools').map(name => join('tools', name))
  const stamp: Stamp = { begun, given, files: [...sources(read), ...tools, 'package-lock.json'] }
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
  const changed = (source: string) => (statSync(source, { throwIfNoEntry: false })?.mtimeMs ?? Infinity) >= stamp.begun
  return stamp.given === given && !stamp.files.some(changed)
}

/** The project's own files among those that a build has read. Packages change only with the lock file. */
function sources(read: ReadonlySet<string>): string[] {
  const own = [...read].filter(id => isAbsolute(id) && !id.includes('node_modules') && existsSync(id))
  // A copy of the project has files of its own.
  return own.flatMap(file => (file.endsWith('.css') ? withImports(file) : file)).map(file => relative('.', file))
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
