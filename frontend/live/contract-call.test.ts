import { expect, it } from 'vitest'
import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { attachRequestId, callContract, createContractClient } from './contract-call.ts'

const Note = z.object({ id: z.string(), text: z.string().default('') })
const notes = defineContract({
  name: 'notes',
  description: 'Short notes.',
  data: { Note },
  requestIds: { keepHours: 24 },
  commands: {
    get: { description: 'Read a note.', effect: 'read', input: z.object({ id: z.string() }), output: Note, errors: {} },
    save: { description: 'Save a note.', effect: 'write', consequence: null, input: Note, output: Note, errors: {} },
    clear: { description: 'Remove all notes.', effect: 'destructive', consequence: null, errors: {} },
  },
  events: {},
})

function backend(answer: unknown) {
  const calls: [name: string, input: unknown][] = []
  return { calls, call: async (name: string, input?: unknown) => (calls.push([name, input]), answer) }
}

const newId = { requestId: expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/) }

it('sends each write with an id of its own and leaves the caller’s input alone', async () => {
  const client = backend({ id: 'n1', extra: true })
  const input = Object.freeze({ id: 'n1' })
  const calls = createContractClient(client, notes)
  const saved = await calls.save(input)
  await calls.save(input)
  await calls.clear()
  await calls.get(input)

  expect(saved.text satisfies string).toBe('')
  expect(saved).toEqual({ id: 'n1', text: '' })
  expect(client.calls).toEqual([
    ['notes.save', { id: 'n1', ...newId }],
    ['notes.save', { id: 'n1', ...newId }],
    ['notes.clear', newId],
    ['notes.get', { id: 'n1' }],
  ])
  expect(client.calls[0]).not.toEqual(client.calls[1])
})

it.each([
  [
    { a: 1, requestId: 'r1' },
    { a: 1, requestId: 'r1' },
  ],
  [{ requestId: null }, { requestId: null }],
  [{ requestId: undefined }, newId],
  [null, newId],
  [[1], [1]],
  ['text', 'text'],
  [new URLSearchParams(), new URLSearchParams()],
])('gives the write input %j its id', (input, sent) => expect(attachRequestId('write', input)).toEqual(sent))

it('refuses an answer that isn’t what the contract says', async () => {
  await expect(callContract(backend({ text: 'no id' }), notes, 'get', { id: 'n1' })).rejects.toMatchObject({
    code: 'INTERNAL',
    status: 500,
    message: 'Unexpected response shape from notes.get',
  })
})

it('doesn’t send a command that the contract lacks', async () => {
  const client = backend(null)
  // @ts-expect-error there is no such command
  await expect(callContract(client, notes, 'toString')).rejects.toMatchObject({
    code: 'NOT_FOUND_PROCEDURE',
    status: 404,
    message: 'Unknown command notes.toString',
  })
  expect(client.calls).toEqual([])
})

it('leaves the input to the compiler and the backend', async () => {
  const client = backend({ id: 'n1' })
  // @ts-expect-error the id is missing
  await callContract(client, notes, 'get')
  // @ts-expect-error the id is a text
  await createContractClient(client, notes).get({ id: 1 })
  expect(client.calls).toEqual([
    ['notes.get', undefined],
    ['notes.get', { id: 1 }],
  ])
})
