import { existsSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { builtinModules } from 'node:module'
import { isAbsolute, join } from 'node:path'
import type { Rolldown } from 'vite'

export type Bundle = {
  readonly outDir: string
  readonly target: string
  /** The script of each file, by the file's name. */
  readonly input: Readonly<Record<string, string>>
  readonly output: Rolldown.OutputOptions
}

type Stamp = { readonly begun: number; readonly input: Bundle['input']; readonly files: readonly string[] }

/**
 * Bundles scripts with every package they use, except Electron and native ones.
 * A bundle whose files haven't changed stays; a new one appears whole, also to those who run the old one.
 */
export async function bundle({ outDir, target, input, output }: Bundle): Promise<void> {
  if (isFresh(outDir, input)) return
  const { build } = await import('vite') // takes longer than all the rest when there is nothing to do
  const begun = Date.now()
  const draft = `${outDir}.${process.pid}`
  const built = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      ssr: true,
      outDir: draft,
      emptyOutDir: true,
      target,
      minify: false,
      rolldownOptions: { input, external: EXTERNAL, output },
    },
  })
  const stamp: Stamp = { begun, input, files: [...sources(built as Rolldown.RolldownOutput), 'package-lock.json'] }
  writeFileSync(join(draft, STAMP), JSON.stringify(stamp))
  replace(outDir, draft)
}

const EXTERNAL = ['electron', /^electron\//, /^node:/, ...builtinModules, 'uiohook-napi']
const STAMP = 'made-from.json'

function isFresh(outDir: string, input: Bundle['input']): boolean {
  const file = join(outDir, STAMP)
  if (!existsSync(file)) return false
  const stamp: Stamp = JSON.parse(readFileSync(file, 'utf8'))
  const changed = (source: string) => (statSync(source, { throwIfNoEntry: false })?.mtimeMs ?? Infinity) >= stamp.begun
  return JSON.stringify(stamp.input) === JSON.stringify(input) && !stamp.files.some(changed)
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
