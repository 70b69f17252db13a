import { randomBytes } from 'node:crypto'
import { rm, writeFile } from 'node:fs/promises'
import { rename } from '../runtime/rename.ts'

/** Readers find the old file or the whole new one, also after a crash. */
export async function writeAtomic(file: string, data: string | Uint8Array): Promise<void> {
  const draft = `${file}.${process.pid}.${Date.now()}.${randomBytes(4).toString('hex')}.tmp`
  try {
    await writeFile(draft, data)
    rename(draft, file)
  } catch (error) {
    await rm(draft, { force: true })
    throw error
  }
}
