import { expect, test } from 'vitest'
import { card } from '#modules/card/contract.ts'
import { inputFor, replacedBy } from './overtaken.ts'

const onCard = { projectId: 'p1', id: 'c1' }

test.each([
  { what: 'a text where nothing stood', command: 'update', set: { body: 'Mine' }, was: { body: '' }, now: {} },
  {
    what: 'a text beside another one',
    command: 'update',
    set: { body: 'Mine' },
    was: { body: 'Old' },
    now: { body: 'Old', title: 'Theirs' },
  },
  {
    what: 'a text whose answer was lost',
    command: 'update',
    set: { body: 'Mine' },
    was: { body: 'Old' },
    now: { body: 'Mine' },
  },
  {
    what: 'a move whose answer was lost',
    command: 'block',
    set: {},
    was: { state: 'open' },
    now: { state: 'blocked' },
  },
])('$what is sent as it is', ({ command, set, was, now }) => {
  const input = { ...onCard, ...set }
  expect(inputFor(card, command, input, was, now)).toEqual(input)
})

test('what a command sends unchanged stays as others have it', () => {
  const input = { ...onCard, title: 'Old', body: 'Mine' }
  const was = { title: 'Old', body: 'Old' }
  expect(inputFor(card, 'update', input, was, { title: 'Theirs', body: 'Old' })).toEqual({ ...input, title: 'Theirs' })
})

test('of tags both changes stay', () => {
  const input = { ...onCard, tags: ['old', 'mine'] }
  const joined = inputFor(card, 'setTags', input, { tags: ['old', 'gone'] }, { tags: ['theirs', 'old', 'gone'] })
  expect(joined).toEqual({ ...onCard, tags: ['theirs', 'old', 'mine'] })
})

test.each(['Next', 'Old'])('a record that hasn’t heard of the own change is no colleague’s: %s', title => {
  const input = { ...onCard, title }
  const now = { ...onCard, title: 'Mine' }
  expect(inputFor(card, 'update', input, { ...onCard, title: 'Old' }, now, now)).toEqual(input)
})

test('what a stored command clears is compared, too', () => {
  const [ana, ben] = ['ana', 'ben'].map(id => ({ kind: 'person', id }))
  const was = replacedBy(card, 'setOwner', { ...onCard, owner: undefined }, { owner: ana, title: 'A title' })
  expect(was).toEqual({ owner: ana })
  expect(inputFor(card, 'setOwner', onCard, was, { owner: ana })).toEqual(onCard)
  expect(() => inputFor(card, 'setOwner', onCard, was, { owner: ben })).toThrow()
})

test.each([
  { command: 'update', set: { body: 'Mine' }, was: { body: 'Old' }, now: { body: 'Theirs' } },
  { command: 'block', set: { order: 1 }, was: { state: 'open' }, now: { state: 'done' } },
])('$command replaces nothing that came later', ({ command, set, was, now }) => {
  const attempt = () => inputFor(card, command, { ...onCard, ...set }, was, now)
  expect(attempt).toThrow(expect.objectContaining({ code: 'OVERTAKEN' }))
})
