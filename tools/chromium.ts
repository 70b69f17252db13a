import { spawnSync } from 'node:child_process'
import { findChromium } from './find-chromium.ts'

/** How each system's package manager brings the browser. Fonts come along: tests measure text. */
const INSTALLERS = [
  ['apt-get', 'apt-get update -q && apt-get install -qy --no-install-recommends chromium fonts-liberation'],
  ['dnf', 'dnf install -qy chromium liberation-fonts'],
  ['pacman', 'pacman -Sy --noconfirm chromium ttf-liberation'],
  ['apk', 'apk add chromium font-liberation'],
  ['brew', 'brew install --cask chromium'],
] as const

/** The browser's path. Installs it where the system's package manager can, else ends with what to do. */
export function requireChromium(): string {
  const found = findChromium()
  if (found) return found
  const installer = INSTALLERS.find(([name]) => spawnSync(name, ['--version'], { stdio: 'ignore' }).status === 0)
  const mayInstall = process.platform === 'darwin' || process.getuid?.() === 0
  if (installer && mayInstall) {
    console.log('Installing Chromium …')
    spawnSync(installer[1], { shell: true, stdio: ['ignore', 'ignore', 'inherit'] })
    const installed = findChromium()
    if (installed) return installed
  }
  console.error('Chromium is missing: install it, or name its file in CHROMIUM_PATH.')
  process.exit(1)
}
