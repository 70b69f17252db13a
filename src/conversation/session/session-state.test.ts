import { expect, test } from 'vitest'
import { foldSessionRows } from './fold-session-rows.ts'
import type { TextRecord } from '#src/host/drafts/text-records.ts'
import { withOwnMessages } from './own-messages.ts'
import {
  emptySession,
  isSessionBusy,
  reduceSessionLine,
  reduceSessionText,
  type SessionState,
} from './session-state.ts'

const at = '2026-05-03T08:00:00.000Z'
const call = (tool: string, error?: string) => ({ type: 'call', tool, ...(error && { ok: false, error }) })
const delta = (text: string) => ({ type: 'delta', text })
const said = (messageId: string, text = 'Hi') => ({ type: 'message', messageId, text, by: 'u1' })
const idle = { type: 'idle' }

const session = (...lines: readonly object[]): SessionState =>
  lines.reduce((state: SessionState, line) => reduceSessionLine(state, { at, ...line }), emptySession)

/** A row in few words: `by: text` of people, `text [steps]` of replies. */
const rows = (...lines: readonly object[]) =>
  foldSessionRows(session(...lines).items).map(row => {
    if (row.kind === 'person') return `${row.by}: ${row.text}`
    if (row.kind !== 'reply') return row.kind === 'wake' ? row.line : 'problem'
    const steps = row.steps.map(
      ({ tool, ok, retried, said: note }) => note ?? tool + (ok ? '' : '-') + (retried ? '+' : ''),
    )
    return `${row.text}${row.writing ? '…' : ''} [${steps.join()}]`
  })

test.each([
  ['a reply grows', [delta('He'), delta('Hello')], ['Hello… []']],
  ['also across steps', [delta('Let me'), call('a.b'), delta('Let me see')], ['Let me see… [a.b]']],
  [
    'a reply that was cut off stays as it is',
    [delta('I think'), call('a.b'), { type: 'stopped' }, said('m1'), delta('Now')],
    ['I think [a.b]', 'u1: Hi', 'Now… []'],
  ],
  [
    'what was said before the last text stands between the steps',
    [{ type: 'text', text: 'First' }, call('a.b'), { type: 'text', text: 'Done' }, idle],
    ['Done [First,a.b]'],
  ],
  [
    'failed tries fold into the one that worked',
    [call('a.b', 'x'), call('c.d'), call('a.b', 'x'), call('a.b'), call('a.b', 'x'), idle],
    [' [a.b+,c.d,a.b-]'],
  ],
  [
    'a tool that doesn’t exist is no step, another failure is',
    [call('a.b', 'UNKNOWN_TOOL: x'), call('c.d', 'UNKNOWN_TOOLS')],
    [' [c.d-]'],
  ],
  ['a run ends with a problem', [delta('Hm'), { type: 'failed' }], ['Hm []', 'problem']],
  ['what the backend writes for the worker is hidden', [said('brief:1'), said('restart:p:1'), said('credits:1')], []],
  [
    'a wake says what woke the session',
    [said('wake:schedule:1'), said('wake:schedule:1'), said('wake:x:1'), said('wake:reminder:1')],
    ['A schedule woke this thread', 'This thread was woken'],
  ],
  ['other ids are messages', [said('wake::1', 'a'), said('wake:x', 'b')], ['u1: a', 'u1: b']],
])('%s', (_, lines, expected) => expect(rows(...lines)).toEqual(expected))

test('what isn’t a line counts, but changes nothing', () => {
  const before = session(idle)
  const after = ['{', '{"type":1}', JSON.stringify({ type: 'new', at })].reduce(reduceSessionText, before)
  expect(after).toEqual({ offset: 4, items: [] })
})

test('a message is there once, from when it is sent', () => {
  const message = { session: 's1', text: 'Hi', files: [] }
  const own = { id: 'm1', person: 'u1', place: 's1', text: 'Hi', at: 0, path: '', message }
  const items = (state: TextRecord['state'], ...lines: readonly object[]) =>
    withOwnMessages(session(...lines).items, [{ ...own, state }], 'u1')
  const working = [said('m0'), delta('Hm')]
  expect(items('sent', ...working)).toMatchObject([{ id: 'm0' }, { kind: 'reply' }, { id: 'm1', status: 'sending' }])
  expect(isSessionBusy(items('arrived'))).toBe(true)

  const earlier = { ...said('m0'), at: '1' }
  const later = { ...said('m2'), at: '9' }
  expect(items('failed', earlier, later)).toMatchObject([{ id: 'm0' }, { id: 'm1', status: 'failed' }, { id: 'm2' }])
  expect([items('back'), items('back', ...working)].map(isSessionBusy)).toEqual([false, true])
  expect(items('back', said('m1'))).toMatchObject([{ id: 'm1', status: 'sent' }])
})

test('a session is busy until its run ends', () => {
  const busy = [[call('a.b')], [delta('x')], [{ type: 'text', text: 'x' }], [delta('x'), idle], [said('m1')]]
  expect(busy.map(lines => isSessionBusy(session(...lines).items))).toEqual([true, true, true, false, false])
})
