import { execFileSync } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import type { Host } from '#bridge/host.ts'
import { APPLICATION, buildDesktop } from '../tools/build-desktop.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'
import { releasePages } from '../tools/release-pages.ts'
import { isAlive } from '../shells/desktop/helpers/testing/is-alive.ts'

declare const quorvex: Host
declare global {
  /** What the main process told the page. */
  var told: unknown[][]
}

// The built main process in a real window, with a plain page that the test speaks for.
const outDir = 'dist/journey'
const PAGE = '<!doctype html><title>Inbox</title><h1>Inbox</h1>'
const backend = await startTestBackend()
const ann = await backend.signUp('ann')
const { id: garden } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
const [general] = (await ann.call(channel, 'list', { serverId: garden })).items

const { publicKey, privateKey } = generateKeyPairSync('ed25519')
const profile = mkdtempSync(join(tmpdir(), 'desktop-journey-'))
let app: RunningApp
let guest = ''

beforeAll(async () => {
  await buildDesktop({ ...APPLICATION, outDir })
  mkdirSync(`${outDir}/renderer/main`, { recursive: true })
  writeFileSync(`${outDir}/renderer/main/index.html`, PAGE)
  app = await launch()
})
afterAll(async () => {
  await app?.stop()
  rmSync(profile, { recursive: true })
})

async function launch(): Promise<RunningApp> {
  const started = await launchApp({
    main: `${outDir}/main/main.cjs`,
    profile,
    env: {
      QUORVEX_BACKEND_URL: backend.url,
      QUORVEX_ENABLE_RENDERER_OTA: '1',
      QUORVEX_RENDERER_PUBLIC_KEY: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
    },
  })
  await started.page.evaluate(() => {
    globalThis.told = []
    quorvex.on('event', (...event) => told.push(event))
  })
  return started
}
/** A busy machine takes its time to start helpers and pages. */
const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000 })
const ask = (path: string, input?: unknown) =>
  app.page.evaluate(([asked, given]) => quorvex.call(String(asked), given), [path, input])
/** The page's own request to the backend. */
const request = (command: string, input: object) =>
  app.page.evaluate(
    async ([path, body]) => {
      const headers = { 'content-type': 'application/json' }
      const answer = await fetch(`${quorvex.backend}/${path}`, { method: 'POST', headers, body })
      return answer.json()
    },
    [`orpc/${command}`, JSON.stringify(input)] as const,
  )

test('a guest is signed in, and the page never holds the token', async () => {
  expect(await ask('account.guest')).toEqual({ ok: true, value: null })
  const me = await ask('account.me')
  expect(me).toEqual({ ok: true, value: { name: expect.stringMatching(/^guest-/), email: null } })
  guest = (me as { value: { name: string } }).value.name
  const { id } = await request('account/lookup', { name: guest })
  backend.letIn(garden, { id })
  expect(await request('server/mine', {})).toMatchObject({ items: [{ id: garden }] })
  expect(await app.page.evaluate(() => document.cookie + JSON.stringify(localStorage))).toBe('{}')
})

test('another person’s message raises badge, tray and a notification, which leads to it', async () => {
  await app.do.blur()
  await ann.call(message, 'send', { placeId: `channel:${general?.id}`, text: `Welcome @${guest}` })
  await eventually(async () => (await app.do.state()).notifications).toHaveLength(1)
  const { badge, notifications, tray } = await app.do.state()
  expect([badge, notifications, tray?.toolTip]).toEqual([
    1,
    [{ title: 'Garden club', body: `ann in #general: Welcome @${guest}` }],
    expect.stringMatching(/: 1 unread$/),
  ])

  await app.do.notification()
  expect((await app.do.state()).windows).toMatchObject([{ focused: true, title: expect.stringMatching(/^Inbox · /) }])
  expect(await ask('app.getStore', 'shell')).toMatchObject({
    value: { link: `/channels/${garden}/${general?.id}`, unread: 1 },
  })
})

test('a link of the application reaches the page', async () => {
  await app.do.link('quorvex://settings/voice')
  const event = await app.page.waitForFunction(() => told[0])
  expect(await event.jsonValue()).toEqual(['command', { type: 'settings', page: 'voice' }])
})

test('a framed page takes nothing of what is typed beside it', async () => {
  await app.page.evaluate(() => {
    const frame = document.createElement('iframe')
    frame.sandbox.add('allow-scripts')
    frame.src = `${location.protocol}//${location.host.replace('app', 'preview')}/`
    const html = `<input id="it"><script>setInterval(() => { it.focus(); top.postMessage('', '*') }, 20)</script>`
    frame.onload = () => frame.contentWindow?.postMessage(html, '*')
    document.body.append(document.createElement('input'), frame)
    return new Promise(shown => addEventListener('message', () => shown(undefined), { once: true }))
  })
  const field = app.page.locator('input')
  await field.click()
  await app.page.keyboard.type('Hello', { delay: 50 })
  expect(await field.inputValue()).toBe('Hello')
})

test('a thread’s command runs in an allowed folder, and ends with the application', async () => {
  await eventually(() => request('computer/list', {})).toHaveLength(1)
  await request('computer/allow', { folder: profile })
  const command = 'echo $$ > running; sleep 60'
  await request('computer/ask', { kind: 'run', folder: profile, command, sessionId: 's' })
  const running = () => readFileSync(join(profile, 'running'), 'utf8')
  await eventually(running).toMatch(/\n/)
  const { pid = 0 } = app.process
  expect([isAlive(running()), isAlive(String(pid))]).toEqual([true, true])

  await app.do.resize(700, 600)
  await app.stop()
  expect(await app.ended).toBe(0)
  await eventually(() => isAlive(running())).toBe(false)
  expect(execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })).not.toContain(profile)
})

test('the next start stands where the last one stood, with the same person', async () => {
  app = await launch()
  expect((await app.do.state()).windows).toMatchObject([{ bounds: { width: 700, height: 600 } }])
  expect(await ask('account.signedIn')).toEqual({ ok: true, value: true })
})

test.each([
  ['a script of theirs is missing', '<div id="root"></div><script type="module" src="gone.js"></script>', undefined],
  ['they crash', '<h1>News</h1>', () => app.do.crash()],
])('newer pages are shown when the person wants them, and give way when %s', async (_, body, spoil) => {
  const files = { 'main/index.html': `<!doctype html><title>News</title>${body}` }
  const { id } = releasePages(join(backend.folder, 'releases'), 'release', files, privateKey)
  // The page of the test before may still be giving way.
  await eventually(() => ask('shell.retryUpdate')).toMatchObject({ ok: true })
  await eventually(() => ask('app.getStore', 'shell')).toMatchObject({ value: { update: id } })
  await ask('shell.installUpdate')
  const title = async () => (await app.do.state()).windows[0]?.title
  await eventually(title).toMatch(/^News/)
  await spoil?.()
  await eventually(title).toMatch(/^Inbox/)
})
