import { resolve } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'
import { buildApplication } from './build-application.ts'
import { launchApp, type RunningApp } from './launch-app.ts'
import { asSamplePerson, startSampleBackend } from './sample-backend.ts'

/** What a file given as `--steps` exports by default: things to do before the picture is taken. */
export type Steps = (app: RunningApp, picture: (file: string) => Promise<void>) => Promise<void>

/** After this a picture shows the screen as it is. */
const LONGEST_WAIT_MS = 8000

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: 'string' },
    dark: { type: 'boolean' },
    size: { type: 'string' },
    steps: { type: 'string' },
    help: { type: 'boolean' },
  },
})
const [route = '/', file = 'look.png'] = positionals

if (values.help) {
  console.log(`Takes a picture of the application: npx tsx tools/look.ts "/channels/dms?settings=profile" settings.png
  --as=mara       signed in as one of the sample people, else as a new guest
  --dark          with the system's dark colours
  --size=800x600  with a window of this size
  --steps=FILE    after the steps in this module: export default async (app, picture) => { await app.page.click(…) }
It has a backend of its own with the sample data, unless QUORVEX_BACKEND_URL names one.`)
  process.exit()
}

await buildApplication()
const backend = process.env.QUORVEX_BACKEND_URL ?? (await startSampleBackend())
const env = values.as ? await asSamplePerson(values.as, backend) : { QUORVEX_BACKEND_URL: backend }
const app = await launchApp({ env })
const { page } = app
page.on('pageerror', error => console.error(`The page failed: ${error.message}`))
page.on('console', message => message.type() === 'error' && console.error(`The page says: ${message.text()}`))

/** What still loads shows something that moves without end. */
async function untilLoaded() {
  let before = ''
  for (const end = Date.now() + LONGEST_WAIT_MS; Date.now() < end; await pause(300)) {
    const text = await page.evaluate(() =>
      document.getAnimations().some(({ effect }) => effect?.getComputedTiming().endTime === Infinity)
        ? ''
        : document.body.innerText,
    )
    if (text && text === before) return
    before = text
  }
}

async function picture(name: string) {
  await untilLoaded()
  await page.evaluate(() => document.fonts.ready)
  await page.screenshot({ path: name })
  console.log(resolve(name))
}

try {
  if (values.dark) await app.do.dark()
  const [width, height] = values.size?.split('x').map(Number) ?? []
  if (width && height) await app.do.resize(width, height)
  await page.evaluate(path => void (location.hash = path), route)
  await page.getByRole('heading').first().waitFor()
  if (values.steps) {
    const steps: { default: Steps } = await import(pathToFileURL(values.steps).href)
    await steps.default(app, picture)
  }
  await picture(file)
} finally {
  await app.stop()
}
process.exit() // the backend would go on
