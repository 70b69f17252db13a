import type { Stop } from '#live/live-transport.ts'
import type { Command } from '../../../shells/desktop/bridge/command.ts'
import { bridge, fire } from './bridge.ts'

/** What the desktop application asks of the page. */
export type HostCommand = Command | { readonly type: 'navigate'; readonly path: string }

/** The page's own. */
export const commands = hostCommands(path => fire(bridge.shell.opened(path)))

/**
 * Hands commands to whoever listens. A link waits until somebody does, since it often comes before the screens are
 * there; any other command is for what is shown now. `opened` hears which link has been followed.
 */
export function hostCommands(opened: (path: string) => void) {
  const listeners = new Set<(command: HostCommand) => void>()
  let link: string | null = null

  const tell = (command: HostCommand) => {
    for (const listener of new Set(listeners)) listener(command)
  }
  const follow = () => {
    if (link === null || listeners.size === 0) return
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
      listeners.add(listener)
      follow()
      return () => void listeners.delete(listener)
    },
  }
}
