import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { bundle } from './bundle.ts'

const NAMES = ['control', 'index', 'register', 'run', 'utility']

export const buildStandin = () =>
  bundle({
    outDir: 'dist/standin',
    target: 'node20',
    input: Object.fromEntries(NAMES.map(name => [name, `desktop-standin/${name}.ts`])),
    output: { format: 'es', entryFileNames: '[name].mjs', chunkFileNames: '[name]-[hash].mjs' },
  })

/** Vitest calls this once, before the tests of the main process, and what it gives back after them. */
export default async function prepareTests(): Promise<() => void> {
  await buildStandin()
  const scratch = mkdtempSync(join(tmpdir(), 'desktop-tests-'))
  process.env.STANDIN_SCRATCH = scratch // no test touches a person's profile
  return () => rmSync(scratch, { recursive: true, force: true })
}
