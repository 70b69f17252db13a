import { expect, test } from 'vitest'
import { type EngineThread, type ThreadPull, tidyWorkTitle, toWorkRows, workStatusWord } from './work-rows.ts'

const thread = (id: string, more: Partial<EngineThread> = {}): EngineThread => ({
  id,
  title: id,
  url: `/modules/threads/${id}`,
  updatedAt: 1,
  state: 'working',
  ...more,
})
const pull = (more: Partial<ThreadPull> = {}): ThreadPull => ({
  number: 3,
  title: 'Fix it',
  url: 'https://github.com/owner/web/pull/3',
  state: 'open',
  word: 'Open',
  ...more,
})
const approved = pull({ approved: true })

test.each([
  ['at work', {}, 'Working', undefined, undefined],
  ['just started', { note: 'Starting up' }, 'Working', 'Starting up', undefined],
  ['in review', { pulls: [pull(), approved] }, 'Working', 'In review', undefined],
  ['approved', { pulls: [approved, pull({ state: 'closed' })] }, 'Landing', 'In review', undefined],
  ['approved, but it asks', { state: 'waiting', pulls: [approved] }, 'Waiting on you', undefined, undefined],
  ['set aside', { back: 'Set aside', pulls: [approved] }, 'Idle', 'Set aside', 'Set aside'],
  ['failed', { state: 'failed' }, 'Waiting on you', 'Failed', undefined],
  ['ready', { state: 'ready' }, 'Ready for review', 'Ready for review', undefined],
  ['asks another', { state: 'waiting', waitingOn: 'Waiting on Ana' }, 'Working', undefined, 'Waiting on Ana'],
  ['long quiet', { state: 'done', idle: 'Resolved after a week' }, 'Resolved', undefined, 'Resolved after a week'],
  ['stopped', { state: 'stopped' }, 'Idle', undefined, undefined],
] as const)('a thread that is %s', (_, more, state, status, last) => {
  expect(toWorkRows([thread('t1', more)])[0]).toMatchObject({ state, ...(status && { status }), ...(last && { last }) })
})

test('what needs the person comes first, and the rest keeps its order', () => {
  const threads = [thread('a'), thread('b', { state: 'done' }), thread('c', { state: 'ready' }), thread('d')]
  expect(toWorkRows(threads).map(({ id }) => id)).toEqual(['c', 'a', 'd', 'b'])
})

test('pull requests of several repositories say which', () => {
  const pulls = [pull({ repository: 'owner/web' }), pull({ id: 'p2', number: 7, repository: 'owner/api' })]
  const chips = (given: readonly ThreadPull[]) => toWorkRows([thread('t1', { pulls: given })])[0]?.pulls
  expect(chips(pulls)).toMatchObject([
    { id: 'pr:t1:0', label: 'web #3' },
    { id: 'p2', label: 'api #7' },
  ])
  expect(chips(pulls.slice(0, 1))).toMatchObject([{ label: '#3' }])
})

test.each([
  ['fix: fix: login page', undefined, 'Fix: login page'],
  ['fix: Fix:  ', undefined, 'Fix'],
  [':', undefined, ':'],
  ['site: at 10:30', 'Site', 'At 10:30'],
])('%j is shown as a title', (title, name, tidy) => expect(tidyWorkTitle(title, name)).toBe(tidy))

test('a state without a word stands for itself', () => {
  expect(['blocked', 'constructor'].map(workStatusWord)).toEqual(['Blocked', 'constructor'])
})
