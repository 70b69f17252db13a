import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

export const desktopCapturer = strict('desktopCapturer', {
  getSources: async ({ types }: Electron.SourcesOptions) =>
    desktop.sources.filter(({ id }) => types.some(type => id.startsWith(`${type}:`))),
})
