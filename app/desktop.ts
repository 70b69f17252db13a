// How the main process reaches the main window: it brings it forward, leads it to a path and tells its page what to do.
import type { Command } from '#bridge/command.ts'
import type { AppContext } from './stores/stores.ts'

/** Brings the main window forward, and opens it when there is none; done when its page is there. */
export const show = (context: AppContext): Promise<void> => context.windows.open('main')

/** Tells the main window's page what to do. Nobody hears it while there is none. */
export const send = (context: AppContext, command: Command): void =>
  context.events.emit('command', command, { window: 'main' })

/** Brings the main window forward and then tells its page what to do. */
export async function ask(context: AppContext, command: Command): Promise<void> {
  await show(context)
  send(context, command)
}

/** Leads the page to a path of its own, now or when it is there; any other text is ignored. */
export function open(context: AppContext, path: string): void {
  if (!path.startsWith('/') || path.startsWith('//')) return
  context.stores.update('shell', state => ({ ...state, link: path }))
}

/** Brings the main window forward and leads its page to the path. */
export function showPath(context: AppContext, path: string): Promise<void> {
  open(context, path)
  return show(context)
}
