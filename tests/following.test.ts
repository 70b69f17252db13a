import { beforeAll, expect, test } from 'vitest'
import { buildApplication } from '../tools/build-application.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'
import { asSamplePerson, startSampleBackend } from '../tools/sample-backend.ts'

let apps: readonly [mara: RunningApp, jonas: RunningApp]

beforeAll(async () => {
  const [backend] = await Promise.all([startSampleBackend(), buildApplication()])
  const launch = async (name: string) => launchApp({ env: await asSamplePerson(name, backend) })
  apps = await Promise.all([launch('mara'), launch('jonas')])
  return () => Promise.all(apps.map(app => app.stop()))
})

test('Jonas sees what Mara does, until he stops, and then what was his', async () => {
  const [{ page: mara }, { page: jonas }] = apps
  await jonas.getByRole('group', { name: 'Members and bots' }).getByText('Online — 2').waitFor()
  await jonas.keyboard.press('Control+K')
  await jonas.getByRole('dialog').getByRole('combobox').fill('Follow someone')
  await jonas.getByRole('option', { name: 'Follow someone' }).click()
  await jonas.getByRole('option', { name: 'Mara' }).waitFor()
  await jonas.keyboard.press('Enter') // a press of the pointer that rests there would be too quick
  await jonas.getByText('Following Mara').waitFor()
  await mara.getByText('Followed by Jonas').waitFor()

  await mara.getByRole('link', { name: 'Offline release' }).click()
  await mara.getByRole('button', { name: 'Open thread Read the tide tables' }).click()
  await jonas.getByRole('heading', { name: 'Read the tide tables' }).waitFor()
  await mara.getByRole('button', { name: 'Back to threads' }).click()
  await mara.getByRole('tab', { name: 'Board' }).click()
  await mara.getByRole('button', { name: 'Ask before a large upload' }).click()
  const card = jonas.getByRole('dialog', { name: 'Ask before a large upload' })
  await card.waitFor()
  await mara.keyboard.press('Escape')
  await card.waitFor({ state: 'hidden' })

  await mara.getByRole('link', { name: 'design' }).click()
  await expect.poll(() => jonas.title()).toContain('#design')
  await mara.getByRole('button', { name: 'Members' }).click()
  const members = jonas.getByRole('group', { name: 'Members and bots' })
  await expect.poll(() => members.count()).toBe(0)

  await jonas.getByRole('button', { name: 'Stop following Mara Lindqvist' }).click()
  await expect.poll(() => members.count()).toBe(1)
  await expect.poll(() => mara.getByText('Followed by').count()).toBe(0)
})
