import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { startBackend } from '../local-backend/backend.ts'
import { fillSample } from '../local-backend/sample/fill.ts'
import { SAMPLE_PASSWORD } from '../local-backend/sample/people.ts'
import { buildPages } from '../tools/build-pages.ts'
import { requireChromium } from '../tools/chromium.ts'

test('in a browser a guest signs in, and is still there after a reload', async () => {
  await buildPages()
  const folder = mkdtempSync(join(tmpdir(), 'browser-'))
  const backend = await startBackend({ file: join(folder, 'data.jsonl') })
  onTestFinished(async () => {
    await backend.stop()
    rmSync(folder, { recursive: true })
  })
  fillSample(backend)
  const browser = await chromium.launch({ executablePath: requireChromium() })
  onTestFinished(() => browser.close())
  const page = await browser.newPage({ ignoreHTTPSErrors: true })

  await page.goto(backend.webUrl)
  await page.getByText(/^guest-/).waitFor()
  await page.getByRole('button', { name: 'Sign in' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign in' }).click()
  await page.getByRole('textbox', { name: 'Email' }).fill('mara@tidepool.example')
  await page.getByRole('textbox', { name: 'Password' }).fill(SAMPLE_PASSWORD)
  await page.keyboard.press('Enter')
  await page.getByText('Mara Lindqvist', { exact: true }).first().waitFor()
  await page.getByRole('button', { name: 'Direct messages', exact: true }).click()
  await page.getByRole('menuitem', { name: 'Shore Watchers' }).click()
  await page.waitForFunction(() => document.title.endsWith('Shore Watchers — harborloom'))
  const address = page.url()
  await page.reload()
  await page.waitForFunction(() => document.title.endsWith('Shore Watchers — harborloom'))
  expect(page.url()).toBe(address)
})
