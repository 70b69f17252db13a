import { session } from 'electron'
import { expect, test, vi } from 'vitest'
import { installAuth } from './request-hooks.ts'

const APP = 'app://app/index.html'
const sending = vi.spyOn(session.defaultSession.webRequest, 'onBeforeSendHeaders')
const pageToken = vi.fn(async (): Promise<string | null> => 'secret')
installAuth('https://backend.example', { pageToken }, url => url === APP)
const [filter, listener] = sending.mock.calls[0] as unknown as [
  { urls: string[] },
  (details: object, answer: (answer: unknown) => void) => void,
]

const send = (details: object) =>
  new Promise(answer => listener({ requestHeaders: { authorization: 'Bearer mine', accept: '*' }, ...details }, answer))
const signed = { requestHeaders: { accept: '*', Authorization: 'Bearer secret' } }
const unchanged = { requestHeaders: { accept: '*', authorization: 'Bearer mine' } }

test('the token goes to the backend only', () => {
  expect(filter.urls).toEqual(['https://backend.example/*', 'wss://backend.example/*'])
})

test.each([
  [{ frame: { url: APP } }, signed],
  [{ frame: { url: 'https://elsewhere.example/' } }, unchanged],
  [{ frame: null }, unchanged],
])('a request with %o', async (details, sent) => {
  expect(await send(details)).toEqual(sent)
})

test('without a token the page’s request goes out as it is', async () => {
  pageToken.mockResolvedValueOnce(null)
  expect(await send({ frame: { url: APP } })).toEqual(unchanged)
})

test('a page that still shows somebody else asks nothing under the new name', async () => {
  pageToken.mockRejectedValueOnce(new Error('not entered'))
  expect(await send({ frame: { url: APP } })).toEqual({ cancel: true })
})
