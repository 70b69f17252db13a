import { expect, test } from 'vitest'
import { sampleThread } from '#modules/testing/sample-rows.ts'
import { forksOf, sideQuestionState } from './side-questions.ts'
import { forkTitle, parseThreadCommand, shortTitle, slashChoices, threadTitleFromText } from './thread-commands.ts'

test.each([
  ['/btw  ', { kind: 'message', text: '/btw  ' }],
  [' /side   why so? ', { kind: 'side', question: 'why so?' }],
  ['/btw why\nso?', { kind: 'side', question: 'why\nso?' }],
  ['/forks', { kind: 'message', text: '/forks' }],
  ['/fork ', { kind: 'fork' }],
  ['/fork with\nless', { kind: 'fork', words: 'with\nless' }],
  [' hello ', { kind: 'message', text: ' hello ' }],
])('%j is read as %j', (text, command) => expect(parseThreadCommand(text)).toEqual(command))

test.each([
  ['/', ['side', 'fork']],
  ['/s', ['side']],
  ['/b', ['side']],
  ['/fo', ['fork']],
  ['/x', []],
  ['/B', []],
  ['/btw ', []],
])('%j may become %j', (text, ids) => expect(slashChoices(text).map(({ id }) => id)).toEqual(ids))

test('titles are cut where it hurts least', () => {
  const words = (blank: number) => `${'a'.repeat(blank)} ${'b'.repeat(80 - blank)}`
  expect(shortTitle(words(10))).toBe(`${words(10).slice(0, 79)}…`)
  expect(shortTitle(words(60))).toBe(`${'a'.repeat(60)}…`)
  expect(shortTitle(` ${'a'.repeat(80)} `)).toBe('a'.repeat(80))
  expect(forkTitle('t'.repeat(195))).toHaveLength(200)
  expect(threadTitleFromText('\n First line\nSecond')).toBe('First line')
})

test('a side question shows where it was asked until it takes work', () => {
  const cameFrom = { threadId: 't1', kind: 'side' } as const
  const side = sampleThread('t2', { cameFrom, state: 'failed', createdAt: '2026-11-28T00:00:00Z' })
  expect(sideQuestionState(side)).toBe('failed')
  expect(sideQuestionState({ ...side, state: 'ready' })).toBeUndefined()
  expect(sideQuestionState({ ...side, workStartedAt: side.createdAt })).toBeUndefined()
  const fork = sampleThread('t3', { cameFrom: { threadId: 't1', kind: 'fork' } })
  expect(forksOf([side, sampleThread('t1'), fork], 't1')).toEqual([fork, side])
})
