import { expect, test } from 'vitest'
import { summarizeProjectUsage } from './project-usage.ts'

const step = (
  placeId: string,
  totalTokens: number,
  more: { sessionId?: string; model?: string; at?: string } = {},
) => ({
  stepId: 's',
  userId: 'a',
  projectId: 'p',
  placeId,
  model: 'm',
  at: '2027-05-10T12:00:00Z',
  recordedAt: '',
  amounts: { inputTokens: 0, outputTokens: 0, totalTokens },
  ...more,
})

test('usage is summed by thread and model, most first', () => {
  const records = [
    step('p/thread/t1', 5),
    step('p/thread/t1', 5, { model: '', at: '2027-05-09T12:00:00Z' }),
    step('p/thread/gone', 3),
    step('p/thread/empty', 0),
    step('p/thread/', 1, { sessionId: 'coordinator:p' }),
    step('p', 2, { at: 'never' }),
  ]
  expect(summarizeProjectUsage('p', records, new Map([['t1', 'Photos']]))).toEqual({
    tokens: 16,
    since: Date.parse('2027-05-09T12:00:00Z'),
    threads: [
      { id: 't1', name: 'Photos', tokens: 10, turns: 2 },
      { id: 'gone', name: 'A thread that was removed', tokens: 3, turns: 1 },
      { id: 'p', name: 'Project chat', tokens: 2, turns: 1 },
      { id: 'coordinator:p', name: 'Project chat', tokens: 1, turns: 1 },
    ],
    models: [
      { id: 'm', tokens: 11, turns: 4 },
      { id: 'default', tokens: 5, turns: 1 },
    ],
  })
  expect(summarizeProjectUsage('p', [], new Map())).toEqual({ tokens: 0, since: 0, threads: [], models: [] })
})
