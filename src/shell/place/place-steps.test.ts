import { expect, test } from 'vitest'
import { type PlaceMemory, placeSteps, type PlaceView } from './place-steps.ts'
import { windowTitle } from './window-title.ts'

const channels = [
  { _id: 'lounge', name: 'lounge', type: 'voice' },
  { _id: 'ideas', name: 'ideas', type: 'forum' },
  { _id: 'release', name: 'release', type: 'text', bot_project: true },
  { _id: 'general', name: 'general', type: 'text' },
  { _id: 'app', name: 'app', type: 'text' },
] as const
const tidepool = { name: 'Tidepool', channels }
const start: PlaceMemory = { unavailable: new Set() }
const view = (given: Partial<PlaceView>): PlaceView => ({
  serverIds: ['s1', 's2'],
  isPageOn: () => true,
  isJustCreated: () => false,
  lastPlaceOf: () => undefined,
  ...given,
})

test.each<[string, Partial<PlaceView>, unknown]>([
  ['nowhere yet', {}, ['s1']],
  ['nowhere, while the servers load', { serverIds: undefined }, undefined],
  ['nowhere, without a server', { serverIds: [] }, '/channels/dms'],
  ['a server that was closed', { sid: 's1', closed: 'Tidepool was closed: Spam' }, undefined],
  ['a direct chat', { sid: 'dms', cid: 'd1' }, undefined],
  ['a server that loads', { sid: 's1', cid: 'gone' }, undefined],
  ['a server that isn’t there', { sid: 's1', server: null }, '/'],
  ['a server', { sid: 's1', server: tidepool }, ['s1', 'general']],
  ['a server seen before', { sid: 's1', server: tidepool, lastPlaceOf: () => 'app' }, ['s1', 'app']],
  ['a place seen before that is gone', { sid: 's1', server: tidepool, lastPlaceOf: () => 'gone' }, ['s1', 'general']],
  ['a voice channel', { sid: 's1', cid: 'lounge', server: tidepool }, ['s1', 'general']],
  ['no text channel', { sid: 's1', server: { ...tidepool, channels: channels.slice(0, 2) } }, ['s1', 'ideas']],
  ['only voice channels', { sid: 's1', server: { ...tidepool, channels: channels.slice(0, 1) } }, undefined],
  ['a new channel', { sid: 's1', cid: 'new', server: tidepool, isJustCreated: id => id === 'new' }, undefined],
  ['a page', { sid: 's1', cid: 'changes', server: tidepool }, undefined],
  ['a page that may be off', { sid: 's1', cid: 'changes', server: tidepool, isPageOn: () => undefined }, undefined],
  ['a page that is off', { sid: 's1', cid: 'changes', server: tidepool, isPageOn: () => false }, ['s1', 'general']],
])('%s leads on', (_, given, redirect) => expect(placeSteps(start, view(given)).redirect).toEqual(redirect))

test.each([
  ['general', true, ['s1', 'general']],
  ['changes', true, ['s1', 'changes']],
  ['changes', false, undefined],
  ['lounge', true, undefined],
])('%s is remembered as the last place when its page is %s', (cid, isOn, remember) =>
  expect(placeSteps(start, view({ sid: 's1', cid, server: tidepool, isPageOn: () => isOn })).remember).toEqual(
    remember,
  ),
)

test('what was open and is gone is told once', () => {
  const open = placeSteps(start, view({ sid: 's1', cid: 'general', server: tidepool })).memory
  const without = { ...tidepool, channels: channels.filter(({ _id }) => _id !== 'general') }
  const gone = view({ sid: 's1', cid: 'general', server: without })
  const lost = placeSteps(open, gone)
  expect(lost.notice).toBe('#general is gone: it was deleted or made private')
  expect(placeSteps(lost.memory, gone).notice).toBeUndefined()

  const refused = placeSteps(open, view({ sid: 's1', cid: 'general', server: null }))
  expect([refused.notice, refused.forget, refused.redirect]).toEqual(["You're no longer in Tidepool", 's1', '/'])
  const cards = placeSteps(start, view({ sid: 's1', cid: 'cards', server: tidepool })).memory
  expect(placeSteps(cards, view({ sid: 's1', cid: 'cards', server: null })).notice).toBe(refused.notice)
  expect(placeSteps(refused.memory, view({})).redirect).toEqual(['s2'])
  expect(placeSteps(refused.memory, view({ serverIds: ['s1'] })).redirect).toBe('/channels/dms')
  const left = placeSteps(refused.memory, view({ serverIds: ['s2'] })).memory
  expect(placeSteps(left, view({})).redirect).toEqual(['s1']) // joined again
})

test.each([
  [{ sid: 'dms', dmName: '@ana' }, '@ana — harborloom'],
  [{ sid: 'dms' }, 'Direct messages — harborloom'],
  [{ sid: 's1', serverName: 'Tidepool', cid: 'changes' }, 'Changes · Tidepool — harborloom'],
  [{ sid: 's1', serverName: 'Tidepool', channelName: 'app' }, '#app · Tidepool — harborloom'],
  [{ sid: 's1', serverName: 'Tidepool', channelName: 'Offline', project: true }, 'Offline · Tidepool — harborloom'],
  [{ sid: 's1', serverName: 'Tidepool' }, 'Tidepool — harborloom'],
  [{ sid: 's1' }, 'harborloom'],
])('%j is titled %s', (place, title) => expect(windowTitle(place)).toBe(title))
