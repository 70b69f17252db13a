import { existsSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import { bundle } from './bundle.ts'
import { buildStandin } from './standin.ts'

/** The scripts of a desktop application, by the names of their files. */
export type DesktopScripts = {
  readonly outDir: string
  /** What runs in Node: the main process and its helper processes. */
  readonly main: Readonly<Record<string, string>>
  /** What runs in every window before its page. */
  readonly bridge: string
}

export const APPLICATION: DesktopScripts = {
  outDir: 'dist',
  main: {
    main: 'app/entry.ts',
    'folder-helper': 'shells/desktop/helpers/folder/start.ts',
    'runner-helper': 'shells/desktop/helpers/runner/start.ts',
  },
  bridge: 'shells/desktop/bridge/script.ts',
}

/** Builds the scripts that exist, and what runs them where Electron's binary is missing. */
export async function buildDesktop({ outDir, main, bridge }: DesktopScripts = APPLICATION): Promise<void> {
  const output = { format: 'cjs', entryFileNames: '[name].cjs', chunkFileNames: '[name]-[hash].cjs' } as const
  const input = Object.fromEntries(Object.entries(main).filter(([, file]) => existsSync(file)))
  await Promise.all([
    bundle({ outDir: `${outDir}/main`, target: 'node20', input, output }),
    // A sandboxed window's script can require nothing but `electron`.
    existsSync(bridge) &&
      bundle({
        outDir: `${outDir}/bridge`,
        target: 'chrome140',
        input: { bridge },
        output: { ...output, codeSplitting: false },
      }),
    buildStandin(),
  ])
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) await buildDesktop()
