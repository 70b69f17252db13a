import { createHash } from 'node:crypto'
import { createServer, type IncomingHttpHeaders, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from '../../tools/launch-app.ts'
import { buildFixture, MAIN } from './fixture/build.ts'

let app: RunningApp
let backend: Server
let address: string
const heard: IncomingHttpHeaders[] = []

beforeAll(async () => {
  backend = createServer((request, answer) => {
    heard.push(request.headers)
    answer.setHeader('access-control-allow-origin', '*')
    if (request.url === '/old') return answer.writeHead(302, { location: '/file' }).end()
    if (request.url === '/file') answer.setHeader('content-disposition', 'attachment; filename="notes.txt"')
    answer.writeHead(request.url === '/refused' ? 403 : 200).end('content')
  })
  backend.on('upgrade', ({ headers }, socket) => {
    heard.push(headers)
    const key = createHash('sha1').update(`${headers['sec-websocket-key']}258EAFA5-E914-47DA-95CA-C5AB0DC85B11`)
    const lines = ['HTTP/1.1 101 Switching', 'Upgrade: websocket', 'Connection: Upgrade']
    socket.write([...lines, `Sec-WebSocket-Accept: ${key.digest('base64')}`, '', ''].join('\r\n'))
  })
  await Promise.all([buildFixture(), new Promise<void>(done => backend.listen(0, '127.0.0.1', done))])
  address = `127.0.0.1:${(backend.address() as AddressInfo).port}`
  app = await launchApp({ main: MAIN })
})

afterAll(async () => {
  await app.stop()
  backend.close()
})

/** What the main process told the page after an event of this name. */
async function told(name: string): Promise<unknown[]> {
  const event = await app.page.waitForFunction(wanted => events.find(([first]) => first === wanted), name)
  await app.page.evaluate(() => void (events.length = 0))
  return ((await event.jsonValue()) ?? []).slice(1)
}

test('a page has what the bridge exposes and nothing else', async () => {
  const seen = await app.page.evaluate(() => [
    desktop.greeting,
    typeof require,
    typeof process,
    Object.isFrozen(desktop),
  ])
  expect(seen).toEqual(['hello', 'undefined', 'undefined', true])
})

test('values and errors cross between page and main process', async () => {
  const seen = await app.page.evaluate(async () => {
    const sent = [undefined, new Date(5), new Map([['a', new Set([1n])]]), new Uint8Array([1, 255]), { $: NaN }]
    const [nothing, date, map, bytes, object] = (await desktop.call('echo', ...sent)) as typeof sent
    const failure = await desktop.call('fail').catch(String)
    const refusal = await desktop.call('echo', () => {}).catch(String)
    return [
      nothing === undefined,
      Number(date),
      (map as Map<string, Set<bigint>>).get('a')?.has(1n),
      bytes,
      object,
      failure,
      refusal,
    ]
  })
  expect(seen).toEqual([
    true,
    5,
    true,
    new Uint8Array([1, 255]),
    { $: NaN },
    "Error: Error invoking remote method 'fail': TypeError: no such thing",
    'Error: An object could not be cloned.',
  ])
  expect(await app.page.evaluate(() => desktop.call('helper', { question: new Date(7) }))).toEqual({
    heard: { question: new Date(7) },
  })
})

test('the application adds headers to requests and sockets, and refuses answers', async () => {
  heard.length = 0
  const seen = await app.page.evaluate(async host => {
    const answers = ['/', '/refused'].map(path => fetch(`http://${host}${path}`).then(answer => answer.status, String))
    const socket = new WebSocket(`ws://${host}/`)
    await new Promise((open, fail) => Object.assign(socket, { onopen: open, onerror: fail }))
    return Promise.all(answers)
  }, address)
  expect(seen).toEqual([200, 'TypeError: Failed to fetch'])
  const origin = await app.page.evaluate(() => location.origin)
  expect(heard.map(headers => [headers.authorization, headers.origin])).toEqual(
    Array(3).fill(['Bearer secret', origin]),
  )
})

test('links leave the window only when the application agrees', async () => {
  const { page } = app
  await page.getByText('new window').click()
  await page.evaluate(() => open('https://example.com/opened'))
  await page.getByText('outside').click({ noWaitAfter: true })
  await expect
    .poll(async () => (await app.do.state()).links)
    .toEqual(['https://example.com/new', 'https://example.com/opened', 'https://example.com/outside'])
  expect((await app.do.state()).windows[0]?.url).toBe('app://app/page.html')

  // Playwright's own click would first wait for the page that was refused.
  await page.evaluate(() => document.querySelector('a')?.click())
  await page.getByText('Another page').waitFor()
  const [window] = (await app.do.state()).windows
  expect(window).toMatchObject({ url: 'app://app/other.html', title: 'Another page' })
  expect(await page.evaluate(() => desktop.call('history'))).toBe(true)
  await page.goBack()
})

test('camera and screen open only with consent', async () => {
  const capture = (kind: 'audio' | 'screen' | 'video') =>
    app.page.evaluate(async wanted => {
      const { mediaDevices } = navigator
      const stream =
        wanted === 'screen' ? mediaDevices.getDisplayMedia() : mediaDevices.getUserMedia({ [wanted]: true })
      return stream.then(
        ({ active }) => active,
        ({ name }) => name,
      )
    }, kind)
  expect(await capture('audio')).toBe(true)
  expect(await capture('video')).toBe('NotAllowedError')
  for (const [choice, result] of [
    ['Share', true],
    ['Refuse', 'NotAllowedError'],
  ] as const) {
    const answer = capture('screen')
    await expect.poll(async () => (await app.do.state()).popup).toBeTruthy()
    await app.do.popup(choice)
    expect(await answer).toBe(result)
  }
})

test('downloads of the application and of a page arrive', async () => {
  await app.page.evaluate(host => desktop.call('download', `http://${host}/old`), address)
  expect(await told('download')).toEqual(['completed', 'notes.txt', 2])
  expect(heard.at(-1)).toMatchObject({ 'x-asked': 'yes' })
  await app.page.getByText('download').click()
  expect(await told('download')).toEqual(['completed', 'hello.txt', 1])
})

test('the control does what a person does around the page', async () => {
  const { page } = app
  const window = async () => (await app.do.state()).windows[0]
  await app.do.menu('File', 'Greet')
  expect(await told('menu')).toEqual(['Greet'])
  await app.do.menu('Edit', 'Select All')
  await page.waitForFunction(() => String(getSelection()).startsWith('A page'))
  await app.do.set({ answer: 1 })
  await app.do.menu('File', 'Ask')
  expect(await told('answer')).toEqual([1])
  await page.evaluate(() => desktop.call('notify', 'News'))
  await app.do.notification()
  expect(await told('notification')).toEqual(['News'])

  await app.do.dark()
  await page.waitForFunction(() => matchMedia('(prefers-color-scheme: dark)').matches)
  await app.do.resize(700, 500)
  await page.waitForFunction(() => innerWidth === 700)
  await app.do.close()
  await expect.poll(window).toMatchObject({ visible: false })
  await app.do.tray('Open')
  await expect.poll(window).toMatchObject({ visible: true, focused: true })
})

test('a page leaves keys to the menu, and knows whether it is in front', async ({ skip }) => {
  const { page } = app
  skip(page.url().startsWith('app:'), 'in Electron, playwright’s keys reach no menu, and it puts each page in front')
  await page.keyboard.press('ControlOrMeta+Shift+Comma')
  expect(await told('menu')).toEqual(['Greet'])
  await app.do.blur()
  await page.waitForFunction(() => !document.hasFocus())
  await app.do.close()
  await page.waitForFunction(() => document.visibilityState === 'hidden', undefined, { polling: 50 })
  await app.do.tray('Open')
  await page.waitForFunction(() => document.visibilityState === 'visible' && document.hasFocus())
})
