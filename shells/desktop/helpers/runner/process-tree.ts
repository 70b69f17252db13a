import { spawn } from 'node:child_process'

/** Processes that were asked to end are killed after this time. */
const FORCE_AFTER_MS = 2_000

/** The trees that were asked to end, by the process at their root. */
const ending = new Set<number>()

/** Ends a process with everything that it started. */
export function endTree(root: number, forced = () => {}): void {
  ending.add(root)
  killTree(root, 'SIGTERM')
  const force = () => {
    ending.delete(root)
    killTree(root, 'SIGKILL')
    forced()
  }
  setTimeout(force, FORCE_AFTER_MS).unref()
}

/** For when there is no time left to wait. */
export function forceEnding(): void {
  for (const root of ending) killTree(root, 'SIGKILL')
}

function killTree(root: number, signal: 'SIGTERM' | 'SIGKILL'): void {
  if (process.platform === 'win32') {
    const options = { stdio: 'ignore', windowsHide: true } as const
    spawn('taskkill', ['/pid', String(root), '/T', '/F'], options).on('error', () => {}) // nothing to end
    return
  }
  try {
    // The group that it leads. Its own id may belong to another process by now.
    process.kill(-root, signal)
  } catch {
    // all have ended
  }
}
