import { readFileSync } from 'node:fs'

/**
 * Tells one process from every other that had or will have its id; nothing when it has ended.
 * A killed process whose parent ended first stays as a zombie, which `process.kill(id, 0)` takes for alive.
 */
export function livingProcess(id: number): string | undefined {
  try {
    if (process.platform !== 'linux') return process.kill(id, 0) ? String(id) : undefined
    const stat = readFileSync(`/proc/${id}/stat`, 'utf8')
    const [state, ...rest] = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
    return state === 'Z' ? undefined : `${id} ${rest[START_TIME]}`
  } catch {
    return undefined
  }
}

/** Field 22 of the line, the state being field 3. */
const START_TIME = 18
