import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp } from '../../tools/launch-app.ts'
import { buildFixture, MAIN } from './fixture/build.ts'

const profile = mkdtempSync(join(tmpdir(), 'desktop-life-'))
const launch = () => launchApp({ main: MAIN, profile })

beforeAll(buildFixture)
afterAll(() => rmSync(profile, { recursive: true }))

test('a second start hands its arguments to the first and ends', async () => {
  const app = await launch()
  const env = { ...process.env, XDG_CONFIG_HOME: profile }
  const second = spawn(process.execPath, ['dist/standin/run.mjs', MAIN, 'quorvex://channels/a'], {
    env,
    stdio: 'inherit',
  })
  expect(await once(second, 'exit')).toEqual([0, null])
  const told = await app.page.waitForFunction(() => events[0])
  expect(await told.jsonValue()).toEqual(['second start', 'quorvex://channels/a'])
  await app.stop()
  expect(await app.ended).toBe(0)
})

test('what a page stored outlives a quit', async () => {
  const first = await launch()
  await first.page.evaluate(() => localStorage.setItem('kept', 'yes'))
  await first.stop()
  const second = await launch()
  expect(await second.page.evaluate(() => localStorage.getItem('kept'))).toBe('yes')
  await second.stop()
})

test('a killed application leaves no browser and no lock behind', async () => {
  const first = await launch()
  first.process.kill('SIGKILL')
  await first.ended
  const second = await launch()
  expect(second.page.url()).toBe('http://app.localhost/page.html')
  await second.stop()
  expect(browsers()).toBe(0)
})

/** The browsers that use this profile. */
function browsers(): number {
  const list = execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' }).split('\n')
  return list.filter(line => line.includes('--user-data-dir') && line.includes(profile)).length
}

test('a crashed page comes back when the application reloads it', async () => {
  const app = await launch()
  await app.do.crash()
  await expect.poll(async () => (await app.do.state()).badge).toBe(1) // set when it is back
  await app.stop()
})
