import { endChromium } from '../browser/chromium.ts'
import { openControl } from '../control-port.ts'
import { dialog } from '../system/dialog.ts'
import { readable } from '../../tools/failure.ts'
import { app, leaveWith } from './app.ts'

/** Runs the main script and lets it begin when it has ended: what it registers must be there before `ready`. */
export async function runApplication(main: string): Promise<void> {
  setInterval(() => {}, 2 ** 30) // the process lives on without a window
  const closeControl = await openControl()
  leaveWith((code, startAgain) => {
    closeControl()
    const end = () => {
      startAgain()
      process.exit(code)
    }
    if (!app.isReady()) end() // nothing of the main script may run after it
    void endChromium().then(end)
  })
  showErrors()
  // It also ends with a process that started it and listens to it, such as a test.
  for (const end of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect'] as const) process.on(end, () => app.quit())

  if (app.isPackaged) process.argv.splice(1, 1) // a packaged program names no script
  try {
    await import(main)
  } catch (error) {
    console.error(readable(error))
    process.exit(1)
  }
  app.begin()
}

/** As in the real shell, an error that nobody caught is shown and the application goes on. */
function showErrors() {
  process.on('uncaughtException', error => {
    if (process.listenerCount('uncaughtException') > 1) return
    dialog.showErrorBox('A JavaScript error occurred in the main process', String(error.stack ?? error))
  })
  process.on('unhandledRejection', error => {
    if (process.listenerCount('unhandledRejection') === 1) console.error('Unhandled rejection:', error)
  })
}
