import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { changesOf } from './change.ts'
import { commandsOf } from './commands.ts'
import { defineHandlers } from './handlers.ts'
import { openStore } from './store.ts'

const Note = z.object({ id: z.string(), text: z.string().max(5), at: z.iso.datetime() })
const notes = defineContract({
  name: 'notes',
  description: 'Notes.',
  data: { Note },
  requestIds: { keepHours: 1 },
  commands: {
    add: {
      description: 'Adds a note.',
      effect: 'write',
      consequence: null,
      input: z.object({ text: z.string().min(1), size: z.int().default(3) }),
      output: Note,
      errors: { FULL: { status: 409, message: 'No room' } },
      emits: ['added'],
    },
  },
  events: { added: { description: 'A note was added.', topic: ['accounts:{id}', 'nowhere:{id}'], payload: Note } },
})

const folder = mkdtempSync(join(tmpdir(), 'commands-'))
const store = openStore(join(folder, 'data.jsonl'))
afterAll(() => {
  store.close()
  rmSync(folder, { recursive: true })
})
const rows = store.table<{ text: string }>('notes')
const run = commandsOf(
  [
    defineHandlers(notes, {
      add({ text, size }, { now, newId, emit, refuse }) {
        const note = { id: newId(), text, at: now }
        rows.put(note.id, note)
        emit('added', note)
        if (rows.size > size) throw refuse('FULL')
        return note
      },
    }),
  ],
  changesOf(store),
)
const add = (input: object) => run('ann', 'notes.add', input)

test('a repeated write gives its first answer again and does nothing twice', () => {
  const first = add({ text: 'one', requestId: 'r1' })
  const { id } = Note.parse(first)
  expect(add({ text: 'one', requestId: 'r1' })).toEqual(first)
  expect(rows.size).toBe(1)
  const { items } = store.stream(`/streams/user/${id}`)
  expect(items).toEqual([{ topic: `accounts:${id}`, event: 'added', payload: first }])

  expect(run('bo', 'notes.add', { text: 'two', requestId: 'r1' })).not.toEqual(first)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_001 })
  expect(add({ text: 'new', requestId: 'r1' })).not.toEqual(first)
  vi.useRealTimers()
})

test('a refused or faulty command changes nothing, and may be tried again', () => {
  const before = rows.size
  const refused = { text: 'more', size: before, requestId: 'r2' }
  expect(() => add(refused)).toThrow(expect.objectContaining({ code: 'FULL', status: 409 }))
  expect(() => add({ text: '', requestId: 'r3' })).toThrow(
    expect.objectContaining({ code: 'INVALID_INPUT', data: { issues: [expect.objectContaining({ path: 'text' })] } }),
  )
  expect(() => add({ text: 'too long', size: 9 })).toThrow('doesn’t fit its contract')
  for (const unknown of ['notes.drop', 'notes.constructor', 'other.add']) {
    expect(() => run('ann', unknown, {})).toThrow(expect.objectContaining({ code: 'NOT_FOUND_PROCEDURE' }))
  }
  expect(rows.size).toBe(before)
  expect(add({ ...refused, size: 9 })).toMatchObject({ text: 'more' })
})
