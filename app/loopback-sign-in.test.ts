import { request } from 'node:http'
import { expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { listenForSignIn } from './loopback-sign-in.ts'

/** `fetch` would set the host itself. */
const get = (url: string, headers = {}) =>
  new Promise<number | undefined>((done, fail) => {
    request(url, { headers }, answer => done(answer.resume().statusCode))
      .on('error', fail)
      .end()
  })

test('only the browser’s return to this very address counts', async () => {
  const finish = vi.fn(async () => true)
  const { url, done } = await listenForSignIn(finish)
  const { port } = new URL(url)
  expect(await get(url, { host: `localhost:${port}` })).toBe(404)
  expect(await get(`http://127.0.0.1:${port}/`)).toBe(404)
  expect((await fetch(url, { method: 'POST' })).status).toBe(404)
  expect(finish).not.toHaveBeenCalled()

  expect(await get(`${url}?token=t&app=s`)).toBe(200)
  expect(finish).toHaveBeenCalledWith('t', 's')
  expect(await done).toBe(true)
  await eventually(() => expect(get(url)).rejects.toThrow('ECONNREFUSED'))
})

test.each([
  [async () => false, 400],
  [async () => Promise.reject(new Error('offline')), 500],
])('a return that %o ends the wait', async (finish, status) => {
  const { url, done } = await listenForSignIn(finish)
  const answer = await fetch(url)
  expect([answer.status, await answer.text()]).toEqual([status, expect.stringContaining("Couldn't sign in")])
  expect(await done).toBe(false)
})

test('nobody waits for ever', async () => {
  expect(await (await listenForSignIn(async () => true, 10)).done).toBe(false)
  const cancelled = await listenForSignIn(async () => true)
  cancelled.cancel()
  expect(await cancelled.done).toBe('replaced')
})
