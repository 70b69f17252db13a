import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { buildApplication } from './build-application.ts'
import { launchApp } from './launch-app.ts'
import { asSamplePerson, startSampleBackend } from './sample-backend.ts'

// `npm run measure` prints what people feel of the application's speed, each beside what it may be.
const ROUNDS = 9
const STREAMS = 150
/** How long a screen gets to come to rest, and how long it is watched then. */
const IDLE_MS = 3_000
/** A page that has just started still writes what it has read. Cut off, the next start would be half a cold one. */
const REST_MS = 1_000

await buildApplication()
const backend = await startSampleBackend()

const begun = performance.now()
const mara = await launchApp({ env: await asSamplePerson('mara', backend) })
print('First window', performance.now() - begun, 3000)
const jonas = await launchApp({ env: await asSamplePerson('jonas', backend) })

const starts = await repeated(() => warmStart(mara.page))
print('Warm start, to the list of servers', median(starts.map(({ list }) => list)), 200)
print('Warm start, to the messages', median(starts.map(({ messages }) => messages)), 300)
const messageTimes = await repeated(() => messageTime(mara.page, jonas.page))
print('A message, to the other person’s screen', median(messageTimes), 100)
print(`A command beside ${STREAMS} open streams`, await commandTime(mara.page), 50)
print(
  'First script, gzipped',
  firstScripts().reduce((sum, file) => sum + gzipSync(readFileSync(file)).length, 0) / 1000,
  250,
  'kB',
)
for (const [name, address] of await placesOf(mara.page)) {
  print(`A second on which nothing happens, ${name}`, await idleTime(mara.page, address), 20)
}

await Promise.all([mara.stop(), jonas.stop()])
process.exit()

function print(what: string, measured: number, atMost: number, unit = 'ms') {
  console.log(`${what.padEnd(56)}${measured.toFixed(0).padStart(6)} ${unit} (at most ${atMost})`)
}

/** What has to be there before anything can run. */
function firstScripts(): string[] {
  const scripts = readFileSync('dist/renderer/main/index.html', 'utf8').matchAll(/<script[^>]* src="([^"]+)"/g)
  return Array.from(scripts, ([, path = '']) => join('dist/renderer/main', path))
}

function median(times: readonly number[]): number {
  return times.toSorted((a, b) => a - b)[times.length >> 1] ?? 0
}

async function repeated<Measured>(measure: () => Promise<Measured>): Promise<Measured[]> {
  const all: Measured[] = []
  for (let round = 0; round < ROUNDS; round++) all.push(await measure())
  return all
}

/** From the page's first byte until the servers are there, and until the messages are. */
async function warmStart(page: Page): Promise<{ list: number; messages: number }> {
  await page.waitForTimeout(REST_MS)
  await page.reload({ waitUntil: 'commit' })
  return page.evaluate(async () => {
    const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    const begin = navigation?.responseStart ?? 0
    while (!document.querySelector('nav a')) await new Promise(requestAnimationFrame)
    const list = performance.now() - begin
    while (!document.querySelector('[role="log"] article')) await new Promise(requestAnimationFrame)
    return { list, messages: performance.now() - begin }
  })
}

/** From the key press in one window until the text stands in the other. */
async function messageTime(from: Page, to: Page): Promise<number> {
  const text = `It is ${Date.now()}`
  const field = from.getByRole('textbox', { name: /^Message/ })
  await field.fill(text)
  const seen = to.evaluate(async wanted => {
    while (!document.body.innerText.includes(wanted)) await new Promise(requestAnimationFrame)
    return Date.now()
  }, text)
  const pressed = from.evaluate(
    () => new Promise<number>(done => document.addEventListener('keydown', () => done(Date.now()), { once: true })),
  )
  await field.press('Enter')
  return (await seen) - (await pressed)
}

/** The sidebar's names and links. */
function placesOf(page: Page): Promise<(readonly [string, string])[]> {
  return page.evaluate(() =>
    Array.from(
      document.querySelectorAll<HTMLAnchorElement>('nav a'),
      link => [link.innerText.split('\n', 1).join(), link.pathname] as const,
    ),
  )
}

/** How long the main thread works in a second on a screen that has come to rest. */
async function idleTime(page: Page, address: string): Promise<number> {
  await page.evaluate(to => void (location.hash = to), address)
  await page.waitForTimeout(IDLE_MS)
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable')
  const worked = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000
  }
  const before = await worked()
  await page.waitForTimeout(IDLE_MS)
  const time = (await worked()) - before
  await session.detach()
  return time / (IDLE_MS / 1000)
}

/** Pages follow many streams at once. None of them may stand in a command's way. */
function commandTime(page: Page): Promise<number> {
  return page.evaluate(
    async ([address, streams, rounds]) => {
      const { servers } = await (await fetch(`${address}/api/bootstrap`)).json()
      const stream = `${address}/streams/server/${servers[0].id}`
      const offset = (await fetch(`${stream}?offset=now`)).headers.get('stream-next-offset')
      for (let index = 0; index < streams; index++) {
        void fetch(`${stream}?offset=${offset}&live=long-poll&of=${index}`).catch(() => {}) // ends with the page
      }
      const times: number[] = []
      for (let round = 0; round < rounds; round++) {
        const begun = performance.now()
        await fetch(`${address}/orpc/server/mine`, { method: 'POST', body: '{}' })
        times.push(performance.now() - begun)
      }
      return times.toSorted((a, b) => a - b)[rounds >> 1] ?? 0
    },
    [backend, STREAMS, ROUNDS] as const,
  )
}
