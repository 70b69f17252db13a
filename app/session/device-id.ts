import { randomBytes } from 'node:crypto'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'

const ID = /^[\da-f]{32}$/

let known: Promise<string> | undefined

/** Names this installation to the backend's sign-in. */
export const deviceId = (): Promise<string> => (known ??= readOrMake(join(app.getPath('userData'), 'device-id')))

async function readOrMake(file: string): Promise<string> {
  const stored = (await readFile(file, 'utf8').catch(() => '')).trim()
  // A crash can leave anything in a file, and what no header can hold would keep everybody from signing in.
  if (ID.test(stored)) return stored
  const made = randomBytes(16).toString('hex')
  await writeFile(file, made).catch(() => {}) // then it names this run only
  return made
}
