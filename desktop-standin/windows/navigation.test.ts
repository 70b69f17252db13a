import { EventEmitter } from 'node:events'
import { expect, test } from 'vitest'
import { Navigation } from './navigation.ts'
import type { Page } from './page.ts'

const HISTORY = { currentIndex: 0, entries: [] }

/** A browser that answers each navigation when the test says so. */
function fakePage() {
  const answers: ((answer: object) => void)[] = []
  const send = (method: string) =>
    method === 'Page.navigate' ? new Promise(resolve => answers.push(resolve)) : Promise.resolve(HISTORY)
  return { page: { send } as unknown as Page, answer: (given: object) => answers.shift()?.(given) }
}

test('a load ends with its own page, whatever the one before it still tells', async () => {
  const contents = new EventEmitter()
  const told: unknown[] = []
  contents.on('did-fail-load', (_, errno, code) => told.push(code))
  contents.on('did-navigate', (_, url) => told.push(url))
  const navigation = new Navigation(contents)
  const { page, answer } = fakePage()

  const first = navigation.load(page, 'app://app/first')
  answer({ loaderId: '1', errorText: 'net::ERR_TIMED_OUT' })
  await expect(first).rejects.toMatchObject({ code: 'ERR_TIMED_OUT', errno: -7, url: 'app://app/first' })

  const second = navigation.load(page, 'app://app/second')
  void navigation.navigated(page, '1', 'http://app.localhost/first', true) // the first one's error page
  answer({ loaderId: '2' })
  void navigation.navigated(page, '2', 'http://app.localhost/second', false)
  void navigation.loaded()
  await second

  const third = navigation.load(page, 'app://app/third')
  answer({ loaderId: '3' })
  await Promise.resolve()
  void navigation.navigated(page, '4', 'http://app.localhost/fourth', false) // the page went on by itself
  await expect(third).rejects.toMatchObject({ code: 'ERR_ABORTED' })
  await navigation.navigated(page, '5', 'http://app.localhost/fifth', true)
  expect(told).toEqual(['ERR_TIMED_OUT', 'app://app/second', 'app://app/fourth', 'ERR_FAILED'])
})
