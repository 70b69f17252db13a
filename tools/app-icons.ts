import { mkdirSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { tokenHex } from '../frontend/shared/marrowind-tokens.ts'
import { requireChromium } from './chromium.ts'

/** Draws the application's icons: an h that stands like a harbour's gate above a wave. */
const MARK = 'M4 1 V10 M4 8.5 a4 3.5 0 0 1 8 0 V10 M1.5 13.75 q1.625 -1.75 3.25 0 t3.25 0 t3.25 0 t3.25 0'

const accent = tokenHex('--mw-semantic-color-background-accent-vivid')
const onAccent = tokenHex('--mw-semantic-color-text-on-accent')

const mark = (color: string) =>
  `<path d="${MARK}" fill="none" stroke="${color}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`
/** Room around the tile, as other icons of the dock have it. */
const tile = `<rect x="-4" y="-4" width="24" height="24" rx="5.5" fill="${accent}"/>${mark(onAccent)}`

const icons = [
  // macOS colours it itself; the others show it on a dark or a light bar.
  { file: 'public/trayTemplate.png', size: 16, view: '0 0 16 16', drawing: mark('#000') },
  { file: 'public/trayTemplate@2x.png', size: 32, view: '0 0 16 16', drawing: mark('#000') },
  { file: 'public/tray.png', size: 32, view: '0 0 16 16', drawing: mark(accent) },
  { file: 'build/icon-dev.png', size: 512, view: '-7 -7 30 30', drawing: tile },
]

mkdirSync('public', { recursive: true })
mkdirSync('build', { recursive: true })
const browser = await chromium.launch({ executablePath: requireChromium() })
for (const { file, size, view, drawing } of icons) {
  const page = await browser.newPage({ viewport: { width: size, height: size } })
  await page.setContent(
    `<body style="margin:0"><svg xmlns="http://www.w3.org/2000/svg" viewBox="${view}" width="${size}" height="${size}" style="display:block">${drawing}</svg>`,
  )
  await page.screenshot({ path: file, omitBackground: true })
}
await browser.close()
