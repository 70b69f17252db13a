import { resolve } from 'node:path'
import { app } from 'electron'

/** Only texts of the application's own scheme are links; anything else on a command line is not. */
export const parseDeepLink = (text: string, scheme: string): URL | undefined =>
  text.startsWith(`${scheme}://`) && URL.canParse(text) ? new URL(text) : undefined

export function findDeepLink(commandLine: readonly string[], scheme: string): URL | undefined {
  const text = commandLine.find(argument => argument.startsWith(`${scheme}://`))
  return text === undefined ? undefined : parseDeepLink(text, scheme)
}

/** Lets the system open the application for its links. */
export function registerScheme(scheme: string): void {
  if (app.isPackaged) return void app.setAsDefaultProtocolClient(scheme)
  const [, applicationPath] = process.argv
  if (process.platform === 'darwin' || !process.defaultApp || !applicationPath) return
  app.setAsDefaultProtocolClient(scheme, process.execPath, [resolve(applicationPath)])
}
