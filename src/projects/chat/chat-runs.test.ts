import { expect, test } from 'vitest'
import { gifMessage } from './gif-message.ts'
import { groupBySpeaker, interleaveChatAndRecords } from './chat-runs.ts'

const noon = Date.parse('2026-11-27T12:00:00Z')
const message = (key: string, minute?: number, speaker?: string) => ({
  key,
  ...(minute !== undefined && { at: new Date(noon + minute * 60_000).toISOString() }),
  speaker,
})
const record = (key: string, minute: number) => ({
  key,
  kind: 'other' as const,
  at: noon + minute * 60_000,
  node: null,
})
const shown = (...[messages, records]: Parameters<typeof interleaveChatAndRecords>) =>
  interleaveChatAndRecords(messages, records).map(run =>
    (run.kind === 'chat' ? run.nodes : run.rows).map(({ key }) => key).join(' '),
  )

test.each([
  ['nothing', [], [], []],
  ['a record of the same time', [message('m', 1)], [record('r', 1)], ['r', 'm']],
  ['messages around one', [message('a', 0), message('b', 2), message('c', 3)], [record('r', 1)], ['a', 'r', 'b c']],
  ['a message on its way', [message('a', 0), message('new')], [record('r', 1), record('s', 9)], ['a', 'r s', 'new']],
  ['a message that came late', [message('a', 2), message('b', 0)], [record('r', 1)], ['r', 'a b']],
])('%s', (_, messages, records, expected) => expect(shown(messages, records)).toEqual(expected))

test('what one speaker says without a break belongs together', () => {
  const said = [
    message('a', 0, 'me'),
    message('b', 1, 'me'),
    message('c', 2, 'reply'),
    message('d', 3),
    message('e', 4),
  ]
  expect(groupBySpeaker(said).map(group => group.map(({ key }) => key).join(' '))).toEqual(['a b', 'c', 'd', 'e'])
})

test.each([
  ['A [cat]\njumps', '![A \\[cat\\] jumps](https://gif.example/a%28b%29.webp)'],
  [' ', '![GIF](https://gif.example/a%28b%29.webp)'],
])('a GIF with the title %j is one picture', (title, text) =>
  expect(gifMessage({ title, src: 'https://gif.example/a(b).webp' })).toBe(text),
)
