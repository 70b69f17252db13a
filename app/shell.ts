import { isDeepStrictEqual } from 'node:util'
import type { InfrastructureTransferDownload } from '#src/lib/infrastructure-image-transfer.ts'
import type { Command } from '#bridge/command.ts'
import { initialShellState, type ShellState } from '#bridge/shell-state.ts'
import { send } from './desktop.ts'
import { cancelInfrastructureDownload, downloadInfrastructureFile } from './infrastructure-download.ts'
import { callLeft } from './session/request-hooks.ts'
import type { AppContext } from './stores/stores.ts'

export type Shell = ReturnType<typeof createShell>

/** The state around the pages and the main window, for what is made before the application is ready. */
export function createShell(backend: string) {
  let context: AppContext | undefined
  const state = (): ShellState => context?.stores.get('shell') ?? initialShellState
  const page = () => context?.windows.main()?.window.webContents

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

    async leaveCall(): Promise<void> {
      if (!context || !state().voice) return
      const left = callLeft(backend)
      send(context, { type: 'disconnect' })
      await left
    },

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
