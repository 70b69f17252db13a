import { fork, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startBackend } from '../local-backend/backend.ts'
import { fillSample } from '../local-backend/sample/fill.ts'
import { buildApplication } from '../tools/build-application.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'
import { asSamplePerson } from '../tools/sample-backend.ts'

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
  apps = await Promise.all(['mara', 'jonas'].map(async name => launchApp({ env: await asSamplePerson(name, url) })))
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

test('what one person sends stands in the other’s window', async () => {
  const { mara, jonas } = pages()
  await write(mara, 'First light')
  await expect.poll(() => listed(jonas, ['First light'])).toEqual(['First light'])
})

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

/** Answers in the backend's place, as a hotel does until the guest has signed in. */
async function intercept(page: Page) {
  const answer = { body: '<h1>Welcome to the hotel</h1>', headers: { 'access-control-allow-origin': '*' } }
  await page.route(`${url}/**`, route => route.fulfill(answer))
  return () => page.unrouteAll()
}

test.each([
  ['the network is gone', unplug],
  ['somebody else answers', intercept],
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
