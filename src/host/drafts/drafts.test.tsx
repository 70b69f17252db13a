import { afterEach, expect, test, vi } from 'vitest'
import { requestNews } from '#src/records/commands/request-news.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { getDraft, setDraft, subscribeDrafts, textIn } from './drafts.ts'
import { isLost, showLostDrafts } from './lost-drafts.ts'
import { endText, returnText, sendText, settleTexts } from './sent-texts.ts'
import { dropText, findTexts, keepText, textRecordOf } from './text-records.ts'

let me = 'ana'
vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => me }))

afterEach(() => {
  me = 'ana'
  for (const { id } of findTexts(() => true)) dropText(id)
})

const stored = () => Object.keys(localStorage).filter(key => key.startsWith('text:'))

test('a draft is stored with every change, for its writer alone, and white space isn’t one', () => {
  const listener = vi.fn()
  const stop = subscribeDrafts(listener)
  for (const text of ['a', 'ab', 'ab ']) {
    setDraft('c1', text)
    setDraft('c1', text)
    expect(stored().map(key => JSON.parse(localStorage.getItem(key) ?? '').text)).toEqual([text])
  }
  expect(listener).toHaveBeenCalledTimes(3)
  me = 'ben'
  expect(getDraft('c1')).toBe('')
  me = 'ana'
  setDraft('c1', '   ')
  expect([getDraft('c1'), stored()]).toEqual(['', []])
  stop()
})

test('windows hear of each other’s drafts, and keep them', () => {
  setDraft('c1', 'Mine')
  const [mine] = findTexts(() => true)
  const newValue = JSON.stringify({ ...mine, id: 'other', place: 'c2', text: 'Another window’s' })
  window.dispatchEvent(new StorageEvent('storage', { key: 'text:other', newValue }))
  expect(['c1', 'c2'].map(getDraft)).toEqual(['Mine', 'Another window’s'])
  window.dispatchEvent(new StorageEvent('storage', { key: 'text:other', newValue: null }))
  expect(['c1', 'c2'].map(getDraft)).toEqual(['Mine', ''])
})

const send = (place: string, text: string, over?: string) => {
  setDraft(place, text, over)
  return sendText(place, text, over)
}

test('texts that come back stand in the order in which they were written, and leave one by one', () => {
  vi.useFakeTimers()
  const ids = ['One', 'Two', 'Three'].map(text => {
    vi.advanceTimersByTime(1)
    return send('c1', text)
  })
  vi.advanceTimersByTime(1)
  setDraft('c1', 'Four')
  vi.useRealTimers()
  ids.toReversed().forEach(returnText)
  expect(getDraft('c1')).toBe('One\nTwo\nThree\nFour')
  setDraft('c1', 'One\nTwo\nThree\nFour and more')
  ids.forEach(endText)
  expect(getDraft('c1')).toBe('Four and more')
})

test('what came back is sent as the same one until somebody changes it, or what it replaces', () => {
  const id = send('c1', 'One')
  returnText(id)
  expect(send('c1', 'One')).toBe(id)
  returnText(id)
  setDraft('c1', 'One more')
  endText(id)
  expect(getDraft('c1')).toBe('One more')
  expect(sendText('c1', 'One more')).not.toBe(id)

  const edit = send('c2', 'Mine', 'Old')
  returnText(edit)
  expect(sendText('c2', 'Mine', 'Old')).toBe(edit)
  returnText(edit)
  expect(sendText('c2', 'Mine', 'Theirs')).not.toBe(edit)
})

test.each([
  { what: 'stands before what was written since', over: undefined, since: 'Two', result: 'One\nTwo' },
  { what: 'is over when it was to replace another and a newer one does', over: 'Old', since: 'Two', result: 'Two' },
  { what: 'is a draft again when it was to replace another', over: 'Old', since: '', result: 'One' },
])('what a queue holds comes back after a restart only when it is refused, and $what', ({ over, since, result }) => {
  const id = send('c1', 'One', over)
  requestNews.tell(id, 'stored')
  if (since) setDraft('c1', since, over)
  settleTexts(() => false)
  expect(getDraft('c1')).toBe(since)
  requestNews.tell(id, 'refused')
  expect(getDraft('c1')).toBe(result)
})

test('what a page had on its way when it ended comes back, and what another window still sends doesn’t', async () => {
  const ids = ['Ended', 'Queued', 'Alive'].map(text => send(text, text))
  for (const id of ids.slice(0, 2)) {
    const text = textRecordOf(id)
    if (text) keepText({ ...text, by: 'an earlier page' })
  }
  settleTexts(id => id === ids[1])
  await expect.poll(() => ['Ended', 'Queued', 'Alive'].map(getDraft)).toEqual(['Ended', '', ''])
})

test('what an agent writes over comes back once the agent’s text has left the field', () => {
  const write = (text: string) => withSource('agent', () => setDraft('c1', text))
  setDraft('c1', 'Half a thought')
  write('Half a thought, finished')
  write('Tea at five')
  write('Tea at four')
  expect(getDraft('c1')).toBe('Tea at four')
  setDraft('c1', '')
  expect(getDraft('c1')).toBe('Half a thought, finished')
})

test('what was written in a place that is gone is offered until somebody has decided, with all that it held', () => {
  const sent = send('c1', 'One')
  setDraft('c1', 'Two')
  setDraft(textIn('c1', 'edit:m1'), 'Three')
  expect([showLostDrafts('#app is gone', ['c1']), showLostDrafts('#app is gone', ['c1'])]).toEqual([true, false])
  returnText(sent)
  expect(findTexts(isLost).map(({ text, news }) => [text, news])).toEqual([
    ['Three', '#app is gone'],
    ['One\nTwo', '#app is gone'],
  ])
  expect(getDraft('c1')).toBe('')
})
