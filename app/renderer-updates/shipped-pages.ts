import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { PAGES_FOLDER } from '../runtime/built-files.ts'
import { rendererMetaSchema, SHELL_API } from './manifest.ts'

/** Which bundle the pages are that came with the application. */
export type ShippedPages = { readonly id: string; readonly builtAt?: string }

/** Gives nothing for a build that doesn't say. */
export function readBundledRenderer(
  file: string = join(PAGES_FOLDER, '../renderer-meta.json'),
): ShippedPages | undefined {
  try {
    const { id, shellApi, builtAt } = rendererMetaSchema.parse(JSON.parse(readFileSync(file, 'utf8')))
    return shellApi === SHELL_API ? { id, builtAt } : undefined
  } catch {
    return undefined
  }
}
