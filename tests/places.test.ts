import { beforeAll, expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import { buildApplication } from '../tools/build-application.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'

// Ann's own application, while Ben runs the server that she is in.
const backend = await startTestBackend()
const [ann, ben] = [await backend.signUp('ann'), await backend.signUp('ben')]
const { id: serverId } = await ben.call(server, 'create', { name: 'Garden club', clientKey: 'garden' })
backend.letIn(serverId, ann)
const make = (name: string) => ben.call(channel, 'create', { serverId, name, kind: 'text' })
const [seeds, tools] = [await make('seeds'), await make('tools')]
let app: RunningApp

beforeAll(async () => {
  await buildApplication()
  app = await launchApp({ env: { QUORVEX_BACKEND_URL: backend.url, QUORVEX_E2E_TOKEN: ann.token } })
  return () => app.stop()
})

const titled = (title: string) => expect.poll(() => app.page.title()).toBe(`${title} — harborloom`)
const go = (path: string) => app.page.evaluate(hash => void (location.hash = hash), path)
const press = (name: string) => app.page.getByRole('link', { name }).click()

test('a server opens where it was left, also after a reload and by a link from outside', async () => {
  await titled('#general · Garden club')
  await press('tools')
  await titled('#tools · Garden club')
  await go('/channels/dms')
  await titled('Direct messages')
  await go(`/channels/${serverId}`)
  await titled('#tools · Garden club')

  await app.do.link(`quorvex://channels/${serverId}/${seeds.id}`)
  await titled('#seeds · Garden club')
  await app.page.reload()
  await titled('#seeds · Garden club')
  await app.page.goBack()
  await titled('#tools · Garden club')
})

test('a channel that is taken away leads on to another, says so, and leaves the settings open', async () => {
  await go(`/channels/${serverId}/${tools.id}`)
  await titled('#tools · Garden club')
  await app.do.menu(process.platform === 'darwin' ? 'harborloom' : 'File', 'Settings…')
  const settings = app.page.getByRole('dialog')
  await settings.waitFor()
  await ben.call(channel, 'archive', { id: tools.id, serverId, archived: true })
  await app.page.getByText('#tools is gone: it was deleted or made private').first().waitFor() // shown, and read out
  await titled('#general · Garden club')
  expect(await settings.count()).toBe(1)
  await app.page.keyboard.press('Escape')
})

test('who is writing when the channel is taken away keeps their text, and goes on writing in no other', async () => {
  const { id } = await make('compost')
  await press('compost')
  await titled('#compost · Garden club')
  await app.page.getByRole('textbox', { name: 'Message #compost' }).click()
  await app.page.keyboard.type('Worms are ')
  await ben.call(channel, 'archive', { id, serverId, archived: true })
  await titled('#general · Garden club')
  const field = app.page.getByLabel('Message #general')
  await field.waitFor()
  await app.page.keyboard.type('good ')
  const kept = app.page.getByRole('alertdialog', { name: /^#compost is gone/ })
  expect(await kept.getByRole('textbox').inputValue()).toBe('Worms are good ')
  expect(await field.textContent()).toBe('')
  await kept.getByRole('button', { name: 'Discard' }).click()
})

test('what is written in a channel waits there while the person is elsewhere', async () => {
  const field = app.page.getByRole('textbox', { name: /^Message/ })
  await press('seeds')
  await field.fill('Beans first')
  await press('general')
  await expect.poll(() => field.textContent()).toBe('')
  await app.page.goBack()
  await expect.poll(() => field.textContent()).toBe('Beans first')
})
