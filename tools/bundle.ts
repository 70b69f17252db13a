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

/** Read where the application runs, unless they were set where it was built: an installed one has no such environment. */
const WRITTEN_IN = ['QUORVEX_RENDERER_PUBLIC_KEY', 'QUORVEX_RENDERER_PUBLIC_KEY_ALG', 'QUORVEX_RENDERER_PUBLIC_KEY_ID']

/** Bundles scripts with every package they use, except Electron and native ones. */
export function bundle({ outDir, target, input, output }: Bundle): Promise<boolean> {
  const define = Object.fromEntries(
    WRITTEN_IN.flatMap(name => {
      const value = process.env[name]
      return value === undefined ? [] : [[`process.env.${name}`, JSON.stringify(value)]]
    }),
  )
  return buildOnce(outDir, [input, define], draft => ({
    configFile: false,
    define,
    publicDir: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      ssr: true,
      outDir: draft,
      emptyOutDir: true,
      target,
      minify: false,
      rolldownOptions: {
        input,
        external: EXTERNAL,
        output,
        checks: { bundlerTimings: false }, // they count the builds beside this one
      },
    },
  }))
}
