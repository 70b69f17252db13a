import { expect, test } from 'vitest'
import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { inSteps, letMakeAnew, nameCall, nameRequest } from './request-name.ts'
import { RpcError } from './rpc-error.ts'

const lost = () => Promise.reject(new TypeError('Failed to fetch'))
const refused = () => Promise.reject(new RpcError('FORBIDDEN', 'No', 403))
const done = () => Promise.resolve('made')

test.each([
  ['before there was an answer', undefined, true],
  ['after its answer was lost', lost, true],
  ['after it was done', done, false],
  ['after it was refused', refused, false],
])('the same again %s', async (when, answer, isSame) => {
  const asked = { projectId: when, title: 'Ferry plan' }
  const first = nameRequest('create', asked)
  if (answer) await first.hear(answer()).catch(() => {})
  expect(nameRequest('create', { title: 'Ferry plan', projectId: when }).id === first.id).toBe(isSame)
})

test('who has asked for something else since means it anew', () => {
  const nameOf = (title: string) => nameRequest('write', { placeId: 'p1', title }).id
  const first = nameOf('A')
  nameOf('B')
  expect(nameOf('A')).not.toBe(first)
})

test.each([
  ['a message of the same place was deleted', 'remove', 'p1', false],
  ['a message elsewhere was deleted', 'remove', 'p2', true],
  ['something else was deleted', 'clear', 'p1', true],
])('when %s since', (_, command, placeId, isSame) => {
  const nameOf = () => nameCall(talk, 'send', { placeId: 'p1', text: 'Hi' }).id
  const first = nameOf()
  letMakeAnew(talk, command, { id: 'm1', placeId })
  expect(nameOf() === first).toBe(isSame)
})

test('a deed of several steps is over when all are done', async () => {
  const ids: string[] = []
  const work = (last: () => Promise<unknown>) => inSteps('post', { text: 'Hi' }, id => (ids.push(id), last()))
  await expect(work(refused)).rejects.toThrow('No')
  await work(done)
  await work(done)
  expect([ids[0] === ids[1], ids[1] === ids[2]]).toEqual([true, false])
})

const Message = z.object({ id: z.string() })
const write = { description: 'Writes.', effect: 'write', consequence: null, output: Message, errors: {} } as const
const talk = defineContract({
  name: 'talk',
  description: 'Messages.',
  data: { Message },
  requestIds: { keepHours: 24, anew: ['ban'] },
  commands: {
    send: { ...write, makesMore: true, input: z.object({ placeId: z.string(), text: z.string() }) },
    remove: { ...write, takesAway: ['send'], input: Message.extend({ placeId: z.string() }) },
    clear: { ...write, input: Message.extend({ placeId: z.string() }) },
    react: { ...write, input: z.object({ id: z.string(), emoji: z.string() }) },
    pause: { ...write, input: z.object({ placeId: z.string(), branch: z.string() }) },
    pay: { ...write, consequence: 'Pays', input: z.object({ to: z.string() }) },
    ban: { ...write, consequence: 'Bans', input: z.object({ memberId: z.string() }) },
  },
  events: {},
})

test.each([
  ['a message is the same one', 'send', { placeId: 'p1', text: 'Hello' }, true],
  ['money is given once', 'pay', { to: 'mara' }, true],
  ['somebody may have been let in since', 'ban', { memberId: 'm1' }, false],
  ['a reaction takes the first one back', 'react', { id: 'm1', emoji: '🎉' }, false],
  ['what was paused may go on since', 'pause', { placeId: 'p1', branch: 'main' }, false],
])('after a lost answer %s', async (_, command, input, isSame) => {
  const first = nameCall(talk, command, input)
  await first.hear(lost()).catch(() => {})
  expect(nameCall(talk, command, input).id === first.id).toBe(isSame)
})
