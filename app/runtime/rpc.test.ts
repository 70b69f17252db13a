import { ipcMain } from 'electron'
import { beforeAll, expect, test, vi } from 'vitest'
import { z } from '#core/zod.ts'
import { PAGE_ORIGIN } from './page-origin.ts'
import { defineRouter, procedureBuilder } from './procedure.ts'
import { serveProcedures } from './rpc.ts'
import type { StoreService } from './stores.ts'

const procedure = procedureBuilder().trust('window:main')
const account = defineRouter({
  me: procedure.handler(() => undefined),
  greet: procedure.input(z.object({ name: z.string().max(3) })).handler(({ input }) => `Hello ${input.name}`),
  refuse: procedure.errors({ WRONG: z.object({}) }).handler(async ({ fail }) => fail('WRONG')),
  break: procedure.handler(() => Promise.reject(new Error('broken'))),
  secret: procedureBuilder().handler(() => 'secret'),
})
const stores: StoreService = { get: () => undefined, update: () => {}, subscribe: () => () => {} }

type Handler = Parameters<typeof ipcMain.handle>[1]
let answer: Handler
beforeAll(() => {
  const handle = vi.spyOn(ipcMain, 'handle')
  serveProcedures({ account }, { nameOf: id => (id === 1 ? 'main' : undefined) }, stores)
  answer = handle.mock.lastCall?.[1] ?? (() => undefined)
})

const page = { url: `${PAGE_ORIGIN}/main/index.html#/home`, origin: PAGE_ORIGIN }
const from = (id: number, senderFrame: object, mainFrame = senderFrame) => ({ sender: { id, mainFrame }, senderFrame })
const call = async (path: string, input?: unknown, event: object = from(1, page)) => answer(event as never, path, input)

test('a procedure answers its value or its failure', async () => {
  expect(await call('account.greet', { name: 'Ada' })).toEqual({ ok: true, value: 'Hello Ada' })
  expect(await call('account.me')).toEqual({ ok: true, value: null })
  expect(await call('account.me.more')).toEqual({ ok: true, value: null })
  expect(await call('account.refuse')).toEqual({ ok: false, failure: { code: 'WRONG', data: {} } })
  await expect(call('account.break')).rejects.toThrow('broken')
  await expect(call('account.greet', { name: 'Adam' })).rejects.toThrow('name: ')
})

test.each(['account.constructor', 'constructor.name', 'account', 'other.me', 'account.secret'])(
  'a window can’t reach %s',
  async path => {
    await expect(call(path)).rejects.toThrow(`${path} isn't available to this window`)
  },
)

test.each([
  ['another window', from(2, page)],
  ['a frame of the page', from(1, page, { ...page })],
  ['a page of another site', from(1, { url: 'https://other.site/main', origin: 'https://other.site' })],
  ['a page without an origin', from(1, { ...page, origin: 'null' })],
  ['a frame that is gone', { sender: { id: 1, mainFrame: null }, senderFrame: null }],
])('%s reaches no procedure', async (_case, event) => {
  await expect(call('account.me', undefined, event)).rejects.toThrow("account.me isn't available to this window")
})
