import { linkSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, watch, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { livingProcess } from './living-process.ts'
import { getPath } from './paths.ts'

/** What a later start tells the one that runs. */
export type LaterStart = { readonly argv: string[]; readonly folder: string; readonly data: unknown }

/**
 * One running application for each profile folder. Gives the function that lets the next one in,
 * or nothing when another one runs, which then hears of this start.
 */
export function takeInstanceLock(data: unknown, onLaterStart: (start: LaterStart) => void): (() => void) | undefined {
  const folder = join(getPath('userData'), 'standin-instance')
  const lock = join(folder, 'holder')
  mkdirSync(folder, { recursive: true })
  if (!takes(lock)) {
    const start: LaterStart = { argv: process.argv, folder: process.cwd(), data }
    const message = join(folder, `${process.pid}.json`)
    writeFileSync(`${message}~`, JSON.stringify(start))
    renameSync(`${message}~`, message) // appears whole
    return undefined
  }

  for (const name of messages(folder)) rmSync(join(folder, name)) // meant for an earlier run
  const watcher = watch(folder, () => {
    for (const name of messages(folder)) {
      const start: LaterStart = JSON.parse(readFileSync(join(folder, name), 'utf8'))
      rmSync(join(folder, name))
      onLaterStart(start)
    }
  })
  watcher.unref()
  return () => {
    watcher.close()
    rmSync(lock, { force: true })
  }
}

function takes(lock: string): boolean {
  const draft = `${lock}.${process.pid}`
  writeFileSync(draft, livingProcess(process.pid) ?? '')
  try {
    linkSync(draft, lock) // never replaces a file
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
    const holder = readFileSync(lock, 'utf8')
    if (holder === livingProcess(Number.parseInt(holder))) return false
    rmSync(lock, { force: true })
    return takes(lock)
  } finally {
    rmSync(draft, { force: true })
  }
}

const messages = (folder: string) => readdirSync(folder).filter(name => name.endsWith('.json'))
