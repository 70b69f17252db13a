import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

type Manifest = { name?: string; productName?: string; version?: string }

/** The folder and the names of the application: those of the package.json next to or above its main script. */
export type Application = { readonly folder: string; readonly name: string; readonly version: string }

let found: Application | undefined

/** Without a main script, as in a test, it is the application of the working directory. */
export const application = (): Application => (found ??= findApplication(process.cwd()))

export function findByMainScript(file: string): void {
  found = findApplication(dirname(file))
}

function findApplication(folder: string): Application {
  const manifest = readManifest(folder)
  const parent = dirname(folder)
  if (!manifest && parent !== folder) return findApplication(parent)
  return {
    folder,
    name: manifest?.productName ?? manifest?.name ?? 'Electron',
    version: manifest?.version ?? '0.0.0',
  }
}

function readManifest(folder: string): Manifest | undefined {
  try {
    return JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  } catch {
    return undefined // none here
  }
}
