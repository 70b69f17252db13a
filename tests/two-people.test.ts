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
import { buildRoad } from './road.ts'

const folder = mkdtempSync(join(tmpdir(), 'two-people-'))
const file = join(folder, 'data.jsonl')
let backend: ChildProcess
let url = ''
let road: Awaited<ReturnType<typeof buildRoad>>
let apps: readonly [mara: RunningApp, jonas: RunningApp]

beforeAll(async () => {
  const first = await startBackend({ file })
  fillSample(first)
  await first.stop()
  await Promise.all([buildApplication(), runBackend()])
  road = await buildRoad(url)
  const launch = async (name: string, way: string) => launchApp({ env: await asSamplePerson(name, way) })
  apps = await Promise.all([launch('mara', road.url), launch('jonas', url)])
})
afterAll(async () => {
  await Promise.all(apps?.map(app => app.stop()) ?? [])
  road?.stop()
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
/** What the page lists of these texts, in its order. */
const listed = async (page: Page, texts: readonly string[]) => {
  const messages = await page.getByRole('article').allInnerTexts()
  return messages.flatMap(message => message.split('\n').filter(line => texts.includes(line)))
}
/** Which of these texts the page has stored to send: a moment after it shows them. */
async function kept(page: Page, texts: readonly string[]) {
  const stored = await page.evaluate(async () => {
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(request.error ?? new Error('No answer'))
      })
    const rows: unknown[] = []
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name))
      if (database.objectStoreNames.contains('outbox')) {
        rows.push(await answer(database.transaction('outbox').objectStore('outbox').getAll()))
      }
      database.close()
    }
    return JSON.stringify(rows)
  })
  return texts.filter(text => stored.includes(text))
}

test('what one person sends stands in the other’s window', async () => {
  const [{ page: mara }, { page: jonas }] = apps
  await write(mara, 'First light')
  await expect.poll(() => listed(jonas, ['First light'])).toEqual(['First light'])
})

async function killBackend() {
  backend.kill('SIGKILL')
  await once(backend, 'exit')
}

test.each([
  ['the network is gone', () => road.cut(), () => road.mend()],
  ['somebody else answers', () => road.leadAstray(), () => road.mend()],
  ['the backend is killed', killBackend, () => runBackend(new URL(url).port)],
])('what was written while %s arrives once and in order, also over a reload', async (outage, interrupt, end) => {
  const [{ page: mara }, { page: jonas }] = apps
  const time = Date.now() // tells them from those of a failed attempt
  const texts = ['one', 'two', 'three'].map(number => `${number} while ${outage} at ${time}`)
  await interrupt()
  try {
    for (const text of texts) await write(mara, text)
    await expect.poll(() => kept(mara, texts)).toEqual(texts)
    await mara.reload()
    await expect.poll(() => listed(mara, texts)).toEqual(texts)
    expect(await listed(jonas, texts)).toEqual([])
  } finally {
    await end()
  }
  await expect.poll(() => listed(jonas, texts), { timeout: 20_000 }).toEqual(texts)
  await expect.poll(() => mara.getByText(/^Reconnecting/).count()).toBe(0)
  await expect.poll(() => listed(mara, texts)).toEqual(texts)
})
