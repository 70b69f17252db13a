import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const APPLICATIONS = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

/** The browser of the tests and of the desktop stand-in: `CHROMIUM_PATH`, else the first one installed. */
export function findChromium(env: NodeJS.ProcessEnv = process.env): string | undefined {
  return env.CHROMIUM_PATH || [...onPath(NAMES, env), ...APPLICATIONS].find(file => existsSync(file))
}

/** The same browser without its window, where it is installed: half the work for pages that nobody looks at. */
export function findHeadlessChromium(env: NodeJS.ProcessEnv = process.env): string | undefined {
  return env.CHROMIUM_PATH || onPath(['chromium-headless-shell'], env).find(existsSync) || findChromium(env)
}

const onPath = (names: readonly string[], env: NodeJS.ProcessEnv): string[] =>
  (env.PATH ?? '').split(delimiter).flatMap(folder => names.map(name => join(folder, name)))
