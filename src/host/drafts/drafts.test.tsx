import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { HostAdapter } from '../host-adapter.ts'
import { registerHost } from '../host.ts'
import { defaultPreferences, type Preferences } from '../preferences/preferences.ts'
import { getRemembered, remember } from '../remembered.ts'
import { flushDrafts, getDraft, restoreDrafts, setDraft, subscribeDrafts, textIn, textsIn } from './drafts.ts'
import { requestNews } from '#src/records/commands/request-news.ts'
import { endText, returnTextsOf, sendText, settleSentTexts } from './sent-texts.ts'

let me = 'ana'
vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => me }))

const save = vi.fn<(patch: Partial<Preferences>) => Promise<void>>()
let store: (stored: Preferences) => void
const prefs: HostAdapter['prefs'] = {
  save,
  watch(listener) {
    store = listener
    return () => {}
  },
}
registerHost({ prefs } as HostAdapter)

beforeEach(() => {
  me = 'ana'
  store(defaultPreferences)
  vi.useFakeTimers()
})
afterEach(() => {
  flushDrafts()
  vi.runAllTimers()
  save.mockClear()
  vi.useRealTimers()
})

test('a draft is saved once, when the typing rests', () => {
  const listener = vi.fn()
  const stop = subscribeDrafts(listener)
  for (const text of ['a', 'ab', 'ab ']) {
    setDraft('c1', text)
    setDraft('c1', text)
    vi.advanceTimersByTime(599)
  }
  expect([getDraft('c1'), listener.mock.calls.length, save.mock.calls.length]).toEqual(['ab ', 3, 0])
  vi.advanceTimersByTime(1)
  expect(save.mock.calls).toEqual([[{ drafts: { 'ana:c1': 'ab ' } }]])
  expect(listener).toHaveBeenCalledTimes(3)
  stop()

  setDraft('c1', '   ')
  expect(getDraft('c1')).toBe('')
  window.dispatchEvent(new PageTransitionEvent('pagehide'))
  expect(save.mock.lastCall).toEqual([{ drafts: {} }])
  vi.runAllTimers()
  flushDrafts()
  expect([save.mock.calls.length, listener.mock.calls.length]).toEqual([2, 3])
})

test('windows keep each other’s drafts, and people their own', () => {
  const listener = vi.fn()
  const stop = subscribeDrafts(listener)
  setDraft('c1', 'Mine')
  store({ ...defaultPreferences, drafts: { 'ana:c1': 'Old', 'ana:c2': 'Another window’s' } })
  expect([getDraft('c1'), getDraft('c2'), listener.mock.calls.length]).toEqual(['Mine', 'Another window’s', 2])
  store({ ...defaultPreferences, theme: 'dark', drafts: { 'ana:c1': 'Old', 'ana:c2': 'Another window’s' } })
  expect(listener).toHaveBeenCalledTimes(2)
  flushDrafts()
  expect(save.mock.lastCall).toEqual([{ drafts: { 'ana:c1': 'Mine', 'ana:c2': 'Another window’s' } }])
  me = 'ben'
  expect(getDraft('c1')).toBe('')
  stop()
})

test('texts that come back together stand in the order in which they were written', () => {
  const sent = { b: 'One', c: 'Two', a: 'Three' }
  for (const [id, text] of Object.entries(sent)) {
    setDraft('c1', text)
    sendText(id, 'c1', text)
    vi.advanceTimersByTime(1)
  }
  setDraft('c1', 'Four')
  returnTextsOf('c1')
  expect(getDraft('c1')).toBe('One\nTwo\nThree\nFour')
  Object.keys(sent).forEach(endText)
  expect(getDraft('c1')).toBe('Four')
})

test.each([
  { what: 'stands before what was written since', replaces: false, since: 'Two', result: 'One\nTwo' },
  { what: 'is over when it was to replace another and a newer one does', replaces: true, since: 'Two', result: 'Two' },
  { what: 'is a draft again when it was to replace another', replaces: true, since: '', result: 'One' },
])(
  'what a queue holds comes back after a restart only when it is refused, and $what',
  ({ replaces, since, result }) => {
    sendText('q1', 'c1', 'One', replaces)
    requestNews.tell('q1', 'stored')
    setDraft('c1', since)
    settleSentTexts(() => 'lost')
    expect(getDraft('c1')).toBe(since)
    requestNews.tell('q1', 'refused')
    expect(getDraft('c1')).toBe(result)
    endText('q1')
    setDraft('c1', '')
  },
)

test('only texts are found in a place, each also under the key that it had before', () => {
  const drafts = { 'ana:card:k1:title': 'Old', 'ana:infrastructure:v1::p1': '{}', 'ana:p1': 'Chat' }
  store({ ...defaultPreferences, drafts })
  const title = textIn('p1', 'card:k1:title')
  expect([getDraft(title), getRemembered('infrastructure:v1::p1')]).toEqual(['Old', '{}'])
  setDraft(title, 'New')
  remember('infrastructure:v1::p1', '{"graph":{}}')
  expect([textsIn('p1'), textsIn(textIn('p1', 'card:k1'))]).toEqual([[title, 'p1'], [title]])
  flushDrafts()
  expect(save.mock.lastCall).toEqual([
    { drafts: { 'ana:p1/card:k1:title': 'New', 'ana#infrastructure:v1::p1': '{"graph":{}}', 'ana:p1': 'Chat' } },
  ])
})

test('what a page typed last is there after a reload, also if the main process never heard of it', () => {
  const drafts = { 'ana:c1': 'Hel', 'ana:c2': 'Sent', 'ana:c3': 'Another' }
  const reload = () => {
    restoreDrafts()
    store({ ...defaultPreferences, drafts })
    return ['c1', 'c2', 'c3'].map(getDraft)
  }
  store({ ...defaultPreferences, drafts })
  setDraft('c1', 'Hello')
  setDraft('c2', '')
  window.dispatchEvent(new PageTransitionEvent('pagehide'))
  save.mockClear()
  expect(reload()).toEqual(['Hello', '', 'Another'])
  expect(save.mock.calls).toEqual([[{ drafts: { 'ana:c1': 'Hello', 'ana:c3': 'Another' } }]])

  vi.runAllTimers() // saved by now: from here on the main process knows best
  expect(reload()).toEqual(['Hel', 'Sent', 'Another'])
})
