import { expect, test } from 'vitest'
import {
  sampleAccount,
  sampleBot,
  sampleChannel,
  sampleChat,
  sampleMember,
  sampleProject,
  sampleServer,
} from '#modules/testing/sample-rows.ts'
import { toChatNativePerson, toChatNativeSelf } from '#src/people/looks/chat-person.ts'
import { toChatNativeBot } from './chat-bot.ts'
import { toChatNativeChannel } from './chat-channel.ts'
import { toChatNativeMember } from './chat-member.ts'
import { toChatNativeServer } from './chat-server.ts'
import { toChatNativeDm, toChatNativeDms } from './direct-chat.ts'
import { placeLocalId, toPlaceId } from './place-id.ts'

const at = Date.parse('2026-11-27T12:05:00.000Z')

test('what a record lacks is left out', () => {
  expect(toChatNativeServer(sampleServer('s1'))).toEqual({ _id: 's1', name: 's1', owner_id: 'owner' })
  expect(toChatNativeChannel(sampleChannel('c1'))).toEqual({ _id: 'c1', server_id: 's1', name: 'c1', type: 'text' })
  expect(toChatNativePerson(sampleAccount('ana'))).toEqual({ id: 'ana', name: 'ana', status: 'online' })
})

test('a project’s channel has the project’s name, and is archived with either', () => {
  const channel = sampleChannel('p1', { order: 0, mark: 'bug' })
  const shown = toChatNativeChannel(channel, sampleProject('p1', { name: 'Lantern', state: 'archived' }))
  expect(shown).toMatchObject({ name: 'Lantern', position: 0, mark: { icon: 'bug' }, bot_project: true })
  expect(shown).toMatchObject({ bot_paused: false, bot_archived: true })
  expect(toChatNativeChannel({ ...channel, archived: true }, sampleProject('p1')).bot_archived).toBe(true)
})

test('somebody who signed up without an address is asked for one, a guest isn’t', () => {
  const email = 'x@guests.quorvex.invalid'
  expect(toChatNativeSelf(sampleAccount('ana', { email })).needsEmail).toBe(true)
  expect(toChatNativeSelf(sampleAccount('ana', { email, isGuest: true })).needsEmail).toBe(false)
})

test('members are shown before their accounts are known', () => {
  const member = sampleMember('ana', {
    name: 'Ana',
    roles: ['moderator', 'admin'],
    timeoutUntil: '2026-11-27T12:05:00Z',
  })
  expect(toChatNativeMember(member)).toEqual({
    id: 'ana',
    name: 'Ana',
    joined: at,
    role: 'admin',
    roles: ['moderator', 'admin'],
    timeout: at,
  })
  expect(
    toChatNativeMember(sampleMember('ana', { owner: true }), sampleAccount('ana', { displayName: 'Ana K' })),
  ).toEqual(expect.objectContaining({ display: 'Ana K', role: 'owner', timeout: null }))
})

test('only who made a bot may change its model', () => {
  const bot = sampleBot('bot1', { alsoIn: ['channel:c1', 'server:s1'] })
  expect(toChatNativeBot(bot, 'me')).toMatchObject({ home: 'd1', groups: ['c1', 'server:s1'], canEditModel: true })
  expect(toChatNativeBot(bot).canEditModel).toBe(false)
})

const accounts = new Map(
  [sampleAccount('ana', { displayName: 'Ana K' }), sampleAccount('me'), sampleAccount('bo')].map(a => [a.id, a]),
)
const bots = new Map([['bot1', sampleBot('bot1', { face: 'moss' })]])

test.each([
  ['with a person', ['me', 'ana'], {}, { user: { id: 'ana', display: 'Ana K' }, group: null, bot: false }],
  ['with a deleted account', ['me', 'x'], {}, { user: { id: 'x', name: 'Deleted user' }, group: null, bot: false }],
  ['that the others have left', ['me'], {}, { user: { id: 'd1', name: 'Group' }, group: { members: [{ id: 'me' }] } }],
  ['with a bot', ['me', 'bot1'], {}, { user: { id: 'bot1', name: 'Scout' }, bot: true, with: { face: 'moss' } }],
  ['with a named bot', ['me', 'bot1'], { name: 'Releases' }, { user: { id: 'bot1', name: 'Releases' }, bot: true }],
  ['with an unknown bot', ['me', 'bot9'], {}, { user: { name: 'bot9' }, with: { id: 'bot9', face: null } }],
  ['of a group', ['me', 'ana', 'bot1'], {}, { user: { id: 'd1', name: 'Ana K, Scout' }, group: { named: false } }],
  ['of two with a name', ['me', 'ana'], { name: 'Trip' }, { user: { id: 'd1', name: 'Trip' }, group: { named: true } }],
])('a direct chat %s', (_, members, own, shown) => {
  expect(toChatNativeDm(sampleChat('d1', members, own), 'me', accounts, bots)).toMatchObject(shown)
})

test('chats with oneself alone are in no list, unless there is something in them', () => {
  const left = [{ name: 'Trip' }, { lastActivityAt: '2026-01-01T00:00:00.000Z' }]
  const kept = left.map((own, index) => sampleChat(`k${index}`, ['me'], own))
  expect(toChatNativeDms(kept, 'me', accounts, bots)).toHaveLength(2)

  const chats = [['me'], ['me', 'me'], ['bot1'], ['me', 'bo']].map((ids, index) => sampleChat(`d${index}`, ids))
  expect(toChatNativeDms(chats, 'me', accounts, bots).map(({ id }) => id)).toEqual(['d2', 'd3'])
  expect(toChatNativeDms(chats, undefined, accounts, bots).map(({ id }) => id)).toEqual(['d1', 'd2', 'd3'])
})

test.each([
  ['c1', 's1', 'channel:c1'],
  ['d1', 'dm:d1', 'dm:d1'],
  ['dm:d1', 's1', 'dm:d1'],
  ['channel:c1', 'dm:d1', 'channel:c1'],
])('%s in %s is the place %s', (id, room, placeId) => expect(toPlaceId(id, room)).toBe(placeId))

test('only channels and direct chats are known by their bare ids', () => {
  expect(['channel:c1', 'dm:d1', 'server:s1', 'c1'].map(placeLocalId)).toEqual(['c1', 'd1', 'server:s1', 'c1'])
})
