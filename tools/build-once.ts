import { existsSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { isAbsolute, resolve } from 'node:path'
import type { InlineConfig, Rolldown } from 'vite'

type Stamp = { readonly begun: number; readonly config: string; readonly files: readonly string[] }

/**
 * Builds into the folder and tells so, unless nothing has changed since the last time. A new build appears whole, also
 * to those who run the old one.
 */
export async function buildOnce(
  outDir: string,
  /** What the build depends on, apart from its sources. */
  config: unknown,
  configure: (draft: string) => InlineConfig | Promise<InlineConfig>,
): Promise<boolean> {
  const settings = JSON.stringify(config)
  if (isFresh(outDir, settings)) return false
  const { build } = await import('vite') // takes longer than all the rest when there is nothing to do
  const begun = Date.now()
  const draft = `${outDir}.${process.pid}`
  const built = await build(await configure(resolve(draft)))
  const files = [...sources(built as Rolldown.RolldownOutput), 'package-lock.json']
  const stamp: Stamp = { begun, config: settings, files }
  replace(outDir, draft)
  writeFileSync(stampOf(outDir), JSON.stringify(stamp))
  return true
}

/** Beside the folder: what lies in it may be signed and shipped. */
const stampOf = (outDir: string) => `${outDir}.made-from.json`

function isFresh(outDir: string, config: string): boolean {
  const file = stampOf(outDir)
  if (!existsSync(file) || !existsSync(outDir)) return false
  const stamp: Stamp = JSON.parse(readFileSync(file, 'utf8'))
  const changed = (source: string) => (statSync(source, { throwIfNoEntry: false })?.mtimeMs ?? Infinity) >= stamp.begun
  return stamp.config === config && !stamp.files.some(changed)
}

/** The project's own files in a bundle. Packages change only with the lock file. */
function sources({ output }: Rolldown.RolldownOutput): string[] {
  const modules = output.flatMap(part => (part.type === 'chunk' ? part.moduleIds : []))
  return modules.filter(id => isAbsolute(id) && !id.includes('node_modules') && existsSync(id))
}

function replace(outDir: string, draft: string): void {
  const old = `${draft}.old`
  if (existsSync(outDir)) renameSync(outDir, old)
  try {
    renameSync(draft, outDir)
  } catch {
    rmSync(draft, { recursive: true }) // another process has just put the same there
  }
  rmSync(old, { recursive: true, force: true })
}
