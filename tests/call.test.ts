import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startBackend, type Backend } from '../local-backend/backend.ts'
import { fillSample } from '../local-backend/sample/fill.ts'
import { buildApplication } from '../tools/build-application.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'
import { asSamplePerson } from '../tools/sample-backend.ts'

const folder = mkdtempSync(join(tmpdir(), 'call-'))
let backend: Backend
let apps: readonly [mara: RunningApp, jonas: RunningApp]

beforeAll(async () => {
  backend = await startBackend({ file: join(folder, 'data.jsonl') })
  fillSample(backend)
  await buildApplication()
  const launch = async (name: string) => launchApp({ env: await asSamplePerson(name, backend.url) })
  apps = await Promise.all([launch('mara'), launch('jonas')])
  await Promise.all(apps.map(({ page }) => page.evaluate(keepConnections)))
})
afterAll(async () => {
  await Promise.all(apps?.map(app => app.stop()) ?? [])
  await backend?.stop()
  rmSync(folder, { recursive: true })
})

/** The page's connections to the voice server, from now on. */
declare const connections: Set<RTCPeerConnection>

function keepConnections() {
  const kept = new Set<RTCPeerConnection>()
  const Original = globalThis.RTCPeerConnection
  globalThis.RTCPeerConnection = class extends Original {
    constructor(options?: RTCConfiguration) {
      super(options)
      kept.add(this)
    }
  }
  Object.assign(globalThis, { connections: kept })
}

/** Whether the other one is heard. The device that stands in for a microphone beeps every second. */
const hears = (page: Page) =>
  page.evaluate(async () => {
    const lines = [...connections].flatMap(connection => connection.getReceivers())
    const tracks = lines.flatMap(({ track }) => (track.kind === 'audio' && track.readyState === 'live' ? track : []))
    const context = new AudioContext()
    const analyser = context.createAnalyser()
    for (const track of tracks) context.createMediaStreamSource(new MediaStream([track])).connect(analyser)
    const samples = new Float32Array(analyser.fftSize)
    let isLoud = false
    for (const end = performance.now() + 2200; !isLoud && performance.now() < end;) {
      analyser.getFloatTimeDomainData(samples)
      isLoud = samples.some(sample => Math.abs(sample) > 0.1)
      await new Promise(resolve => setTimeout(resolve, 10))
    }
    await context.close()
    return isLoud
  })

/** How many pictures of somebody's camera have been shown. The element may be another one by the next look. */
const picturesOf = (page: Page, name: string) =>
  page
    .getByRole('group', { name, exact: true })
    .locator('video')
    .evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames)

test('two people meet by one press each, and hear each other', async () => {
  const [{ page: mara }, { page: jonas }] = apps
  for (const { page } of apps) await page.getByRole('button', { name: 'Stand-up', exact: true }).click()
  for (const { page } of apps) await page.getByRole('toolbar', { name: 'Call controls' }).waitFor()
  await expect.poll(() => hears(jonas)).toBe(true)
  await expect.poll(() => hears(mara)).toBe(true)
})

test('who mutes isn’t heard, and who turns on the camera is seen', async () => {
  const [{ page: mara }, { page: jonas }] = apps
  const controls = mara.getByRole('toolbar', { name: 'Call controls' })
  const press = async (name: string) => {
    const button = controls.getByRole('button', { name, exact: true })
    if (await button.isVisible()) await button.click() // a second try begins where the first one ended
  }
  await press('Mute')
  await expect.poll(() => hears(jonas)).toBe(false)
  await press('Turn on camera')
  await expect.poll(() => picturesOf(jonas, 'Mara Lindqvist')).toBeGreaterThan(1)
  await press('Unmute')
  await expect.poll(() => hears(jonas)).toBe(true)
})

test('the call goes on while another page is open', async () => {
  const [{ page: mara }, { page: jonas }] = apps
  await mara.evaluate(() => void (location.hash = '/servers'))
  await mara.getByRole('heading', { name: 'Find a server' }).waitFor()
  await expect.poll(() => hears(jonas)).toBe(true)
})

test('who quits has left the call for the others', async () => {
  const [mara, { page: jonas }] = apps
  const tile = jonas.getByRole('group', { name: 'Mara Lindqvist', exact: true })
  await tile.waitFor()
  await mara.stop()
  await tile.waitFor({ state: 'detached', timeout: 20_000 }) // the lease would last a minute
})
