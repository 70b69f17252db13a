import { isDeepStrictEqual } from 'node:util'
import { waitForRetry } from '#live/retry.ts'
import type { InfrastructureTransferDownload } from '#src/lib/infrastructure-image-transfer.ts'
import { createListeners } from '#src/lib/listeners.ts'
import type { Command } from '#bridge/command.ts'
import { initialShellState, type ShellState } from '#bridge/shell-state.ts'
import { send } from './desktop.ts'
import { cancelInfrastructureDownload, downloadInfrastructureFile } from './infrastructure-download.ts'
import type { AppContext } from './stores/stores.ts'

export type Shell = ReturnType<typeof createShell>

/** Long enough for a request to go out; nobody waits longer for a page that is still loading, or hangs. */
const GOODBYE_MS = 1000

/** The state around the pages and the main window, for what is made before the application is ready. */
export function createShell(backend: string) {
  let context: AppContext | undefined
  const state = (): ShellState => context?.stores.get('shell') ?? initialShellState
  const page = () => context?.windows.main()?.window.webContents
  const goodbyes = createListeners()

  return {
    /** Until then nothing can be changed or sent. */
    attach: (given: AppContext) => void (context = given),
    state,
    update(patch: Partial<ShellState>): void {
      const next = { ...state(), ...patch }
      // Every window hears of each change.
      if (!isDeepStrictEqual(next, state())) context?.stores.update('shell', () => next)
    },
    send: (command: Command) => context && send(context, command),

    /** Lets the page tell the others that the person goes, which it can't once the session, or the page, has ended. */
    async sayGoodbye(ends: 'session' | 'page'): Promise<void> {
      if (!context || !page()) return
      const said = new AbortController()
      const stop = goodbyes.add(() => said.abort())
      send(context, { type: 'leaving', ends })
      await waitForRetry(GOODBYE_MS, said.signal)
      stop()
    },
    hearGoodbye: goodbyes.tell,

    async downloadInfrastructureFile(input: InfrastructureTransferDownload, token: string | null): Promise<void> {
      const contents = page()
      if (!contents) throw new Error('Open the app before downloading this file.')
      await downloadInfrastructureFile(contents, backend, token, input)
    },
    cancelInfrastructureDownload(input: InfrastructureTransferDownload): void {
      const contents = page()
      if (contents) cancelInfrastructureDownload(contents, backend, input)
    },
  }
}
