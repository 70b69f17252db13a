import { spawnSync } from 'node:child_process'
import { findChromium } from './find-chromium.ts'

/** How each system's package manager brings the browser. Fonts come along: tests measure text. */
const INSTALLERS = [
  ['apt-get', 'apt-get update -q && apt-get install -qy --no-install-recommends chromium fonts-liberation'],
  ['dnf', 'dnf install -qy chromium liberation-fonts'],
  ['pacman', 'pacman -Sy --noconfirm chromium ttf-liberation'],
  ['apk', 'apk add chromium font-liberation'],
  ['brew', 'brew install --cask google-chrome'], // macOS refuses Chromium
] as const

export const MISSING_CHROMIUM = 'Chromium is missing: install it, or name its file in CHROMIUM_PATH.'

/** The browser's path. Installs it where the system's package manager can, after saying how. */
export function findOrInstallChromium(): string | undefined {
  const found = findChromium()
  if (found) return found
  const installer = INSTALLERS.find(([name]) => spawnSync(name, ['--version'], { stdio: 'ignore' }).status === 0)
  const mayInstall = process.platform === 'darwin' || process.getuid?.() === 0
  if (!installer || !mayInstall) return undefined
  console.log(`Installing Chromium on this system: ${installer[1]}`)
  spawnSync(installer[1], { shell: true, stdio: ['ignore', 'ignore', 'inherit'] })
  return findChromium()
}

/** The same for what can't go on without the browser. */
export function requireChromium(): string {
  const found = findOrInstallChromium()
  if (found) return found
  console.error(MISSING_CHROMIUM)
  process.exit(1)
}
