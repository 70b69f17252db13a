import type { Command } from '#bridge/command.ts'
import type { DesktopSession } from '../session.ts'
import { accountRouter } from './account-router.ts'
import { infrastructureRouter, type WindowDownloads } from './infrastructure-router.ts'
import { shellRouter, type Updates } from './shell-router.ts'

type Services = {
  readonly session: DesktopSession
  readonly updates: Updates
  readonly shell: WindowDownloads & {
    /** Reaches the main window. */
    send(command: Command): void
    /** The page has told the others that it goes. */
    hearGoodbye(): void
  }
}

/** Everything that the application's pages may ask of the main process. */
export function createRouters({ session, updates, shell }: Services) {
  const send = (command: Command) => shell.send(command)
  return {
    account: accountRouter(session, send),
    shell: shellRouter(updates, send, () => shell.hearGoodbye()),
    infrastructure: infrastructureRouter(session, shell),
  }
}
