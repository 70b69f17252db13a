import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { isTyping } from '#src/lib/steps.ts'
import type { Command } from '#bridge/command.ts'
import type { Host } from '#bridge/host.ts'
import { bridge, fire } from './bridge.ts'

/** What the desktop application asks of the page. */
export type HostCommand = Command | { readonly type: 'navigate'; readonly path: string }

/** The page's own. */
export const commands = hostCommands(path => fire(bridge.shell.opened(path)))

/** Must be called while the page still loads: the main process speaks as soon as it has. */
export const hearCommands = (host: Host): Stop =>
  host.on('event', (name, data) => {
    if (name === 'command') commands.tell(data as Command)
  })

/** What a person asks for from outside the window, which may have been opened for just that. */
const MAY_OPEN_WINDOW: ReadonlySet<HostCommand['type']> = new Set(['settings', 'voice-settings', 'key', 'searching'])

const CHECK_MS = 100

/**
 * Hands commands to whoever listens. A link, and a command that may have opened the window, wait until the screens are
 * there; any other command is for what is shown now. `opened` hears which link has been followed.
 */
export function hostCommands(opened: (path: string) => void) {
  const listeners = createListeners<[HostCommand]>()
  let link: string | null = null
  let early: HostCommand | undefined
  let hasScreens = false

  const tell = (command: HostCommand) => {
    if (!hasScreens && MAY_OPEN_WINDOW.has(command.type)) early = command
    listeners.tell(command)
  }
  const follow = () => {
    if (link === null || listeners.count() === 0) return
    // Nobody asks for it who is typing: first they finish their sentence where it was begun.
    if (isTyping()) return void setTimeout(follow, CHECK_MS)
    const path = link
    link = null
    tell({ type: 'navigate', path })
    opened(path)
  }

  return {
    tell,
    /** A newer link replaces one that still waits. */
    setLink: (path: string | null) => {
      link = path
      follow()
    },
    onCommand: (listener: (command: HostCommand) => void): Stop => {
      const stop = listeners.add(listener)
      hasScreens = true
      follow()
      if (early) tell(early)
      early = undefined
      return stop
    },
  }
}
