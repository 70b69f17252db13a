import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, startDesktop } from '../../tools/launch-app.ts'
import { buildFixture, MAIN } from './fixture/build.ts'

const profile = mkdtempSync(join(tmpdir(), 'desktop-life-'))
const launch = () => launchApp({ main: MAIN, profile })

beforeAll(buildFixture)
afterAll(() => rmSync(profile, { recursive: true }))

test('a second start hands its arguments to the first and ends', async () => {
  const app = await launch()
  const env = { ...process.env, XDG_CONFIG_HOME: profile }
  const second = startDesktop([MAIN, 'quorvex://channels/a'], { env, stdio: 'inherit' })
  expect(await once(second, 'exit')).toEqual([0, null])
  const told = await app.page.waitForFunction(() => events[0])
  expect(await told.jsonValue()).toEqual(['second start', 'quorvex://channels/a'])

  await app.page.evaluate(() => localStorage.setItem('kept', 'yes'))
  await app.stop()
  expect(await app.ended).toBe(0)
})

test('what a page stored outlives a quit, and a killed application stands in nobody’s way', async () => {
  const killed = await launch()
  expect(await killed.page.evaluate(() => localStorage.getItem('kept'))).toBe('yes')
  killed.process.kill('SIGKILL')
  await killed.ended

  const next = await launch()
  await next.do.crash()
  await expect.poll(async () => (await next.do.state()).badge).toBe(1) // set when the page is back
  await next.stop()
  expect(browsers()).toBe(0)
})

/** The browsers that use this profile. */
function browsers(): number {
  const list = execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' }).split('\n')
  return list.filter(line => line.includes('--user-data-dir') && line.includes(profile)).length
}
