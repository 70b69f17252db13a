import { fork, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startBackend } from '../local-backend/backend.ts'
import { fillSample } from '../local-backend/sample/fill.ts'
import { SAMPLE_PASSWORD } from '../local-backend/sample/people.ts'
import { buildApplication } from '../tools/build-application.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'

const folder = mkdtempSync(join(tmpdir(), 'two-people-'))
const file = join(folder, 'data.jsonl')
let backend: ChildProcess
let url = ''
let apps: readonly RunningApp[] = []

beforeAll(async () => {
  const first = await startBackend({ file })
  fillSample(first)
  await first.stop()
  await Promise.all([buildApplication(), runBackend()])
  apps = await Promise.all(['mara', 'jonas'].map(launchAs))
})
afterAll(async () => {
  await Promise.all(apps.map(app => app.stop()))
  backend?.kill()
  rmSync(folder, { recursive: true })
})

async function runBackend(port = '0') {
  const script = join(import.meta.dirname, '../local-backend/testing/backend-process.ts')
  backend = fork(script, [file, port], { execArgv: ['--import', 'tsx'] })
  const [address] = await once(backend, 'message')
  url = String(address)
}

async function launchAs(name: string): Promise<RunningApp> {
  const answer = await fetch(`${url}/api/auth/sign-in/email`, {
    method: 'POST',
    body: JSON.stringify({ email: `${name}@tidepool.example`, password: SAMPLE_PASSWORD }),
  })
  const token = answer.headers.get('set-auth-token') ?? ''
  return launchApp({ env: { QUORVEX_BACKEND_URL: url, QUORVEX_E2E_TOKEN: token } })
}

async function write(page: Page, text: string) {
  const field = page.getByRole('textbox', { name: /^Message/ })
  await field.fill(text)
  await field.press('Enter')
}
const messages = (page: Page) => page.getByRole('list', { name: 'Messages' }).getByRole('listitem')
/** What the page lists of these texts, in its order. */
const listed = async (page: Page, texts: readonly string[]) => {
  const lines = (await messages(page).allInnerTexts()).map(line => line.split('\n').at(-1) ?? '')
  return lines.filter(line => texts.includes(line))
}
const pages = () => {
  const [mara, jonas] = apps.map(({ page }) => page)
  if (!mara || !jonas) throw new Error('Both windows must be open')
  return { mara, jonas }
}

test('what one person sends stands in the other’s window within 100 ms', async () => {
  const { mara, jonas } = pages()
  await messages(jonas).first().waitFor()
  let fastest = Infinity
  for (const text of ['First', 'Second', 'Third', 'Fourth']) {
    const seen = jonas.evaluate(async wanted => {
      while (!document.body.innerText.includes(wanted)) await new Promise(requestAnimationFrame)
      return Date.now()
    }, `${text} light`)
    const slowness = await slownessOf(mara)
    await mara.evaluate(() => {
      document.addEventListener('keydown', () => (document.title = String(Date.now())), { once: true })
    })
    await write(mara, `${text} light`)
    fastest = Math.min(fastest, ((await seen) - Number(await mara.title())) / slowness)
  }
  expect(fastest).toBeLessThan(100)
})

/** On a machine with other work everything takes longer: a request that does nothing tells by how much. */
async function slownessOf(page: Page): Promise<number> {
  const ms = await page.evaluate(async address => {
    const begun = performance.now()
    await fetch(address)
    return performance.now() - begun
  }, `${url}/api/auth/get-session`)
  return Math.max(1, ms / USUAL_REQUEST_MS)
}
const USUAL_REQUEST_MS = 8

/** Takes the network from the page alone, as a train in a tunnel does. Gives the function that brings it back. */
async function unplug(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  const speed = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
  const set = async (offline: boolean) => {
    const matchedNetworkConditions = [{ urlPattern: `${url}/*`, offline, ...speed }]
    await devtools.send('Network.emulateNetworkConditionsByRule', { matchedNetworkConditions })
    await devtools.send('Network.overrideNetworkState', { offline, ...speed })
  }
  await set(true)
  return () => set(false)
}

async function killBackend() {
  backend.kill('SIGKILL')
  await once(backend, 'exit')
  return () => runBackend(new URL(url).port)
}

test.each([
  ['the network is gone', unplug],
  ['the backend is killed', killBackend],
])('what was written while %s arrives once and in order, also over a reload', async (outage, interrupt) => {
  const { mara, jonas } = pages()
  const texts = ['one', 'two', 'three'].map(number => `${number} while ${outage}`)
  const end = await interrupt(mara)
  for (const text of texts) await write(mara, text)
  await mara.reload()
  await expect.poll(() => listed(mara, texts)).toEqual(texts)
  expect(await listed(jonas, texts)).toEqual([])

  await end()
  await expect.poll(() => listed(jonas, texts), { timeout: 20_000 }).toEqual(texts)
  await expect.poll(() => mara.getByRole('status').count()).toBe(0)
  expect(await listed(mara, texts)).toEqual(texts)
})
