import { strict } from '../strict.ts'

let copied = ''

/** Its own, so that a test never touches the person's. */
export const clipboard = strict<Pick<Electron.Clipboard, 'readText' | 'writeText'>>('clipboard', {
  readText: async () => copied,
  writeText: async text => void (copied = text),
})
