import type { IpcMain } from 'electron'
import { expect, test } from 'vitest'
import { serveBridge, type BridgeHandlers } from './serve.ts'

type Answer = Parameters<IpcMain['handle']>[1]
const channels = new Map<string, Answer>()
const endpoint = {
  handle: (channel: string, answer: Answer) => void channels.set(channel, answer),
  removeHandler: (channel: string) => void channels.delete(channel),
}
const handlers: BridgeHandlers = {
  showNotification: () => ({ status: 'shown' }),
  hasFeature: ({ feature }) => ({ here: feature === 'local-folders' }),
}

test('calls are answered for our windows only', async () => {
  const stop = serveBridge(endpoint, { origin: 'app://app', hasWindow: id => id === 1 }, handlers)
  const mainFrame = { url: 'app://app/main/index.html', origin: 'app://app' }
  const call = async (name: string, input: unknown, senderFrame: object = mainFrame) =>
    channels.get(`bridge:${name}`)?.({ sender: { id: 1, mainFrame }, senderFrame } as never, input)

  const note = { title: 'Ada', body: '', link: '/channels/1' }
  expect(await call('showNotification', note)).toEqual({ ok: true, value: { status: 'shown' } })
  expect(await call('hasFeature', { feature: 'local-folders' })).toEqual({ ok: true, value: { here: true } })
  expect(await call('hasFeature', { feature: 'local-folders' }, { ...mainFrame })).toEqual({
    ok: false,
    refusal: 'not-our-window',
  })
  for (const wrong of [{ title: '' }, { link: '//other.site' }, { link: 'https://other.site' }]) {
    expect(await call('showNotification', { ...note, ...wrong })).toEqual({ ok: false, refusal: 'bad-input' })
  }

  stop()
  expect(channels.size).toBe(0)
})
