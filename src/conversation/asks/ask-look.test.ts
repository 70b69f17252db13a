import { expect, test } from 'vitest'
import type { Ask } from '#modules/ask/data.ts'
import { askLook } from './ask-look.ts'

const at = '2026-05-03T08:00:00.000Z'
const ask: Ask = {
  id: 'a',
  askedBy: { kind: 'bot', id: 'b1' },
  placeId: 'p',
  request: 'Which one?',
  options: [
    { value: 'x', label: 'This' },
    { value: 'y', label: 'That' },
    { value: 'z', label: 'Neither', step: 'addEnvironment' },
  ],
  state: 'waiting',
  createdAt: at,
  updatedAt: at,
}
const personName = (id: string) => (id === 'u1' ? 'Mara' : 'Someone')
const around = { asker: 'Tide', personName, steps: {} }

test('a step that this person can’t run can’t be picked', () => {
  const disabled = (steps: object) =>
    askLook(ask, { ...around, steps: { ...steps } }).options.map(option => option.disabled)
  expect(disabled({})).toEqual([undefined, undefined, true])
  expect(disabled({ addEnvironment() {} })).toEqual([undefined, undefined, false])
})

test('what is asked is always there to read', () => {
  expect(askLook(ask, { ...around, inThread: true })).toMatchObject({ title: 'Which one?' })
  const titled = { ...ask, title: 'The map', askedFor: 'u1' }
  expect(askLook(titled, around)).toMatchObject({ title: 'The map', request: 'Which one?', byline: 'Asked by Mara' })
})

const answer = { by: 'u1', values: ['x'], at }
const withdrawn = { state: 'withdrawn' } as const
test.each<[Partial<Ask>, object, object?]>([
  [
    { state: 'answered', answer },
    { state: 'answered', answer: { by: 'Mara', value: 'This' } },
  ],
  [{ state: 'answered', answer: { ...answer, values: ['x', 'y'] } }, { answer: { value: 'This, That' } }],
  [{ state: 'answered', answer }, { outcome: 'Mara chose This' }, { inThread: true }],
  [{ state: 'answered' }, withdrawn],
  [
    { ...withdrawn, closedBy: { ...answer, values: ['z'] } },
    { state: 'answered', answer: { value: 'Neither' } },
  ],
  [
    { ...withdrawn, outcome: 'it was added' },
    { ...withdrawn, outcome: 'No longer needed: it was added' },
  ],
  [withdrawn, { ...withdrawn, outcome: 'No longer needed' }, { inThread: true }],
])('%j ends as %j', (fields, look, more) =>
  expect(askLook({ ...ask, ...fields }, { ...around, ...more })).toMatchObject(look),
)
