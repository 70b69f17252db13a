import { renameSync } from 'node:fs'
import { errorCodeOf } from '#src/lib/error-code.ts'

/** How long a virus scanner may hold on to a file that was just written. */
const HELD_MS = 1000
const PAUSE_MS = 20
const HELD = ['EACCES', 'EBUSY', 'EPERM']

/** Renames a file or folder, on Windows also one that another program is still looking at. */
export function rename(from: string, to: string): void {
  const begin = Date.now()
  for (;;) {
    try {
      return renameSync(from, to)
    } catch (error) {
      const isHeld = process.platform === 'win32' && HELD.includes(errorCodeOf(error) ?? '')
      if (!isHeld || Date.now() - begin > HELD_MS) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, PAUSE_MS)
    }
  }
}
