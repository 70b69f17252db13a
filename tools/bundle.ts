import { builtinModules } from 'node:module'
import type { Rolldown } from 'vite'
import { buildOnce } from './build-once.ts'

export type Bundle = {
  readonly outDir: string
  readonly target: string
  /** The script of each file, by the file's name. */
  readonly input: Readonly<Record<string, string>>
  readonly output: Rolldown.OutputOptions
}

const EXTERNAL = ['electron', /^electron\//, /^node:/, ...builtinModules, 'uiohook-napi']

/** Bundles scripts with every package they use, except Electron and native ones. */
export const bundle = ({ outDir, target, input, output }: Bundle): Promise<boolean> =>
  buildOnce(outDir, input, draft => ({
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
  }))
