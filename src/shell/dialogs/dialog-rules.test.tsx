import { expect, test, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { countsLine } from '../joining/public-server.ts'
import { shortList } from '../joining/shared-bot.ts'
import { accessChanges } from './places/channel-access.ts'
import { firstSentence } from './places/first-sentence.ts'
import { parseInviteCode } from './servers/invite-codes.ts'
import {
  type Call,
  checkProjectDeletion,
  cleanupProjectRows,
  deleteProjectPlace,
  projectDeletionText,
} from './servers/project-deletion.ts'

test.each([
  ['K7P2QX', 'K7P2QX'],
  ['K7P2Q', null],
  [' https://harborloom.example/i/K7P2QX/ ', 'K7P2QX'],
  ['quorvex://app/invite/a1', 'a1'],
  ['https://harborloom.example/i/', null],
  ['no code', null],
])('the invite %j has the code %j', (text, code) => expect(parseInviteCode(text)).toBe(code))

test.each([
  ['Watches  the\nbuild. Tells you.', 'Watches the build.'],
  ['Reads v1.2 notes', 'Reads v1.2 notes'],
  ['Why? Because.', 'Why?'],
])('%j begins with %j', (text, sentence) => expect(firstSentence(text)).toBe(sentence))

test('lists and counts are short', () => {
  expect([3, 5].map(count => shortList(['a', 'b', 'c', 'd', 'e'].slice(0, count)))).toEqual([
    'a, b, c',
    'a, b, c and 2 more',
  ])
  expect([countsLine({ members: 1, online: 0 }), countsLine({ members: 12, online: 3 }), countsLine({})]).toEqual([
    '1 member',
    '12 members · 3 online',
    '',
  ])
})

test('whoever stays among the chosen people keeps their right', () => {
  const viewers = ['user:ana', 'user:cleo']
  expect(accessChanges(['user:ana', 'user:ben'], { private: true, viewers })).toEqual({
    grant: ['user:cleo'],
    revoke: ['user:ben'],
  })
})

const at = '2026-11-27T12:05:00.000Z'
const repository = (thingId: string) => ({
  kind: 'repository',
  thingId,
  placeId: 'p1',
  attachedBy: 'me',
  attachedAt: at,
})
const thread = (state: string, own = {}) => ({
  id: state,
  projectId: 'p1',
  title: state,
  state,
  requestedBy: 'me',
  createdAt: at,
  updatedAt: at,
  ...own,
})

test('what a project holds is known before it goes, or it can’t go', async () => {
  const answers: Record<string, unknown> = {
    '/orpc/binding/list': [repository('artifacts:p1'), repository('github:7')],
    '/orpc/thread/list': [thread('working'), thread('working', { asideUntil: at }), thread('done')],
  }
  const call: Call = async path => Response.json(answers[path], { status: answers[path] ? 200 : 500 })
  const check = await checkProjectDeletion({ projectId: 'p1', call })
  expect(check).toEqual({ ownCode: true, github: true, working: 1 })
  expect(projectDeletionText(check, false)).toMatch(/GitHub isn't touched.* 1 thread is working and will stop\.$/)
  expect(projectDeletionText(check, true)).toMatch(/can't be brought back\.$/)
  answers['/orpc/thread/list'] = undefined
  await expect(checkProjectDeletion({ projectId: 'p1', call })).rejects.toThrow()
})

test.each([
  [new RpcError('NOT_FOUND', 'Gone', 404), 'gone'],
  [new RpcError('NOT_ALLOWED', 'No', 403), 'refused'],
  [Object.assign(new Error('No'), { code: 'NOT_ALLOWED' }), 'refused'],
  [new TypeError('Failed to fetch'), 'unreachable'],
  [new RpcError('INTERNAL', 'Oops', 500), 'failed'],
])('a deletion that ends with %s is %s', async (error, result) => {
  const [call, afterwards] = [vi.fn<Call>(), vi.fn()]
  const removeChannel = () => Promise.reject(error)
  const options = { projectId: 'p1', removeCode: true, call, removeChannel, afterwards }
  expect(await deleteProjectPlace(options)).toBe(result)
  expect(call).not.toHaveBeenCalled()
})

test.each([
  [{ failed: [], left: [] }, 200, 'done'],
  [{ failed: ['gitHost.removeStore: busy'] }, 200, 'codeFailed'],
  [{ failed: ['gitHost.removeStore: busy', 'card.remove: busy'] }, 200, 'failed'],
  [{ left: ['card'] }, 200, 'failed'],
  [{}, 404, 'done'],
  [{}, 500, 'failed'],
])('clearing that leaves %j with %i is %s', async (data, status, result) => {
  const call: Call = async () => Response.json({ data }, { status })
  expect(await cleanupProjectRows({ projectId: 'p1', removeCode: true, call })).toBe(result)
})
