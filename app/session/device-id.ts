import { randomBytes } from 'node:crypto'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'

let known: Promise<string> | undefined

/** Names this installation to the backend's sign-in. */
export const deviceId = (): Promise<string> => (known ??= readOrMake(join(app.getPath('userData'), 'device-id')))

async function readOrMake(file: string): Promise<string> {
  const stored = await readFile(file, 'utf8').catch(() => '')
  if (stored.trim()) return stored.trim()
  const made = randomBytes(16).toString('hex')
  await writeFile(file, made).catch(() => {}) // then it names this run only
  return made
}
