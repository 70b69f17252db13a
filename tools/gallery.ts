import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'
import { chromium, type Page } from 'playwright-core'
import { requireChromium } from './chromium.ts'
import { findHeadlessChromium } from './find-chromium.ts'

/** What a file given as `--steps` exports by default: things to do before the picture is taken. */
type Steps = (page: Page, picture: (file: string) => Promise<void>) => Promise<void>

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    example: { type: 'string' },
    dark: { type: 'boolean' },
    rtl: { type: 'boolean' },
    large: { type: 'boolean' },
    calm: { type: 'boolean' },
    opaque: { type: 'boolean' },
    forced: { type: 'boolean' },
    size: { type: 'string', default: '1000x700' },
    steps: { type: 'string' },
    help: { type: 'boolean' },
  },
})
const [component, file = 'gallery.png'] = positionals

if (values.help) {
  console.log(`Shows the components in all their states: npx tsx tools/gallery.ts
Takes a picture of one: npx tsx tools/gallery.ts button button.png
  --example=NAME   of one example alone; those that cover the page are shown only so
  --dark --rtl     in dark colours, from right to left
  --large --calm   with text of 200 %, with reduced motion
  --opaque         with opaque surfaces
  --forced         with the system's few colours forced on the page
  --size=800x600   in a window of this size
  --steps=FILE     after the steps in this module: export default async (page, picture) => { await page.click(…) }`)
  process.exit()
}

const OPEN_GALLERY = 'http://127.0.0.1:5177/src/gallery/index.html'
const address = component && (await isOpen(OPEN_GALLERY)) ? OPEN_GALLERY : await serveGallery()

if (component) {
  await takePicture(component)
  process.exit()
}
console.log(address)

async function takePicture(name: string) {
  requireChromium()
  const browser = await chromium.launch({ executablePath: findHeadlessChromium() })
  const [width = 0, height = 0] = values.size.split('x').map(Number)
  const page = await browser.newPage({
    viewport: { width, height },
    colorScheme: values.dark ? 'dark' : 'light',
    forcedColors: values.forced ? 'active' : 'none',
  })
  page.on('pageerror', error => console.error(`The page failed: ${error.message}`))
  page.on('console', message => message.type() === 'error' && console.error(`The page says: ${message.text()}`))
  const view = new URLSearchParams({
    component: name,
    bare: '',
    ...(values.example && { example: values.example }),
    ...(values.rtl && { direction: 'rtl' }),
    ...(values.large && { text: '200%' }),
    ...(values.calm && { motion: 'reduced' }),
    ...(values.opaque && { surfaces: 'opaque' }),
  })
  const picture = async (path: string) => {
    await page.evaluate(() => document.fonts.ready)
    await page.screenshot({ path, fullPage: true })
    console.log(resolve(path))
  }
  await page.goto(`${address}?${view}`)
  await page.locator('h1').first().waitFor() // some components have only examples that cover the page
  if (values.steps) {
    const steps: { default: Steps } = await import(pathToFileURL(values.steps).href)
    await steps.default(page, picture)
  }
  await page.waitForTimeout(400) // what enters with the page has arrived
  await picture(file)
  await browser.close()
}

/** Pictures come sooner from a gallery that is open already. */
function isOpen(url: string): Promise<boolean> {
  return fetch(url).then(
    answer => answer.ok,
    () => false,
  )
}

async function serveGallery(): Promise<string> {
  const { createServer } = await import('vite') // takes long to load
  const { port } = new URL(OPEN_GALLERY)
  const server = await createServer({
    logLevel: component ? 'error' : 'info',
    server: { host: '127.0.0.1', port: component ? 0 : Number(port), ...(component && { hmr: false, watch: null }) },
  })
  await server.listen()
  return `${server.resolvedUrls?.local[0] ?? ''}src/gallery/index.html`
}
