import { z } from '#core/zod.ts'
import type { Command } from '#bridge/command.ts'
import { activitySchema, ringSchema, voiceSchema } from '#bridge/shell-state.ts'
import { defineRouter } from '../runtime/procedure.ts'
import { procedure } from './procedure.ts'

export type Updates = {
  readonly retryUpdate: () => void
  readonly installUpdate: () => void
  readonly retryRendererUpdate: () => void
  readonly applyRendererUpdate: () => void
}

const VOICE_COMMANDS = ['toggle-mute', 'toggle-deafen', 'toggle-camera', 'disconnect', 'voice-settings'] as const

/** What the page tells of itself and asks of the window around it; `send` reaches the main window. */
export const shellRouter = (updates: Updates, send: (command: Command) => void, hearGoodbye: () => void) =>
  defineRouter({
    voice: procedure.input(z.enum(VOICE_COMMANDS)).handler(({ input }) => send({ type: input })),
    setVoice: procedure
      .input(voiceSchema)
      .handler(({ input, stores }) => stores.update('shell', shell => ({ ...shell, voice: input }))),
    setRings: procedure
      .input(z.array(ringSchema))
      .handler(({ input, stores }) => stores.update('shell', shell => ({ ...shell, rings: input }))),
    setActivity: procedure
      .input(activitySchema)
      .handler(({ input, stores }) => stores.update('shell', shell => ({ ...shell, activity: input }))),
    setPath: procedure
      .input(z.string())
      .handler(({ input, stores }) => stores.update('shell', shell => ({ ...shell, path: input }))),
    left: procedure.handler(hearGoodbye),
    opened: procedure.input(z.string()).handler(({ input, stores }) => {
      // A newer link still waits for the page.
      if (stores.get('shell').link === input) stores.update('shell', shell => ({ ...shell, link: null }))
    }),
    retryUpdate: procedure.handler(() => {
      updates.retryUpdate()
      updates.retryRendererUpdate()
    }),
    installUpdate: procedure.handler(({ stores }) => {
      if (stores.get('shell').updateStatus?.kind === 'reload') updates.applyRendererUpdate()
      else updates.installUpdate()
    }),
  })
