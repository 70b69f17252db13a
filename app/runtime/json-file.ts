import { readFileSync, writeFileSync } from 'node:fs'
import { rename } from './rename.ts'

/** A small settings file, read once. Its keys are taken literally. */
export type JsonFile = {
  get(key: string): unknown
  set(key: string, value: unknown): void
}

export function openJsonFile(path: string): JsonFile {
  const entries = readEntries(path)
  return {
    get: key => entries.get(key),
    set(key, value) {
      const changed = new Map(entries).set(key, value)
      // A crash in the middle of writing must not cost what was saved before.
      writeFileSync(`${path}.tmp`, JSON.stringify(Object.fromEntries(changed)))
      rename(`${path}.tmp`, path)
      entries.set(key, value)
    },
  }
}

/** A file that can't be read counts as empty; the next change replaces it. */
function readEntries(path: string): Map<string, unknown> {
  try {
    return new Map(Object.entries(JSON.parse(readFileSync(path, 'utf8'))))
  } catch {
    return new Map()
  }
}
