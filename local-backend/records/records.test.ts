import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { addProject } from '../places/projects.ts'
import { shownNews } from '../places/shown-news.ts'
import { changesOf } from '../server/change.ts'
import { commandsOf } from '../server/commands.ts'
import { defineHandlers } from '../server/handlers.ts'
import { openStore } from '../server/store.ts'
import { recordsOf } from './records.ts'
import { mayReadTopic } from './topic-readers.ts'

const states = ['open', 'done'] as const
const Note = z.object({
  id: z.string(),
  placeId: z.string(),
  key: z.string().optional(),
  text: z.string(),
  hint: z.string().optional(),
  state: z.enum(states),
  createdBy: z.string(),
  createdAt: z.string(),
  updatedAt: z.string(),
})
const ByPlace = z.object({ placeId: z.string() })
const One = ByPlace.extend({ id: z.string() })
const errors = { NOT_FOUND: { status: 404, message: 'No such note' } }
const write = { effect: 'write', consequence: null, output: Note, errors, capability: 'note.write' } as const
const read = { effect: 'read', errors, capability: 'note.read' } as const
const event = { description: 'Something happened.', topic: ['places:{placeId}:asks', 'changes:{id}'] } as const

const note = defineContract({
  name: 'note',
  description: 'Notes of a project.',
  data: { Note, Remark: z.object({ id: z.string(), placeId: z.string() }) },
  requestIds: { keepHours: 24 },
  states: {
    record: 'Note',
    field: 'state',
    list: states,
    initial: 'open',
    moves: { finish: { from: ['open'], to: 'done' } },
  },
  commands: {
    create: {
      ...write,
      description: 'Make one.',
      input: ByPlace.extend({ text: z.string(), key: z.string().optional(), secret: z.string().optional() }),
      emits: ['created'],
    },
    update: {
      ...write,
      description: 'Change one.',
      input: One.extend({ text: z.string().optional(), hint: z.string().nullish() }),
      emits: ['updated'],
    },
    finish: { ...write, description: 'End one.', input: One, move: 'finish', emits: ['moved'] },
    get: { ...read, description: 'Read one.', input: One, output: Note },
    list: {
      ...read,
      description: 'Read all.',
      input: ByPlace.extend({ limit: z.int().optional(), before: z.string().optional() }),
      output: z.array(Note),
    },
    clear: {
      ...write,
      description: 'Remove all.',
      effect: 'destructive',
      consequence: null,
      input: ByPlace,
      output: z.object({ removed: z.int() }),
      emits: ['cleared'],
    },
  },
  events: {
    created: { ...event, payload: Note },
    updated: { ...event, payload: Note },
    moved: { ...event, payload: Note.extend({ from: z.string() }) },
    cleared: { ...event, topic: 'places:{placeId}:asks', payload: ByPlace },
  },
})

const notes = recordsOf(note, 'Note', { once: ['placeId', 'key'] })
recordsOf(note, 'Remark') // doesn't take the notes' topics over
const noteModule = defineHandlers(note, {
  create: notes.create(),
  update: notes.update(),
  finish: notes.move(),
  get: notes.get,
  list: notes.list,
  clear: notes.remove,
})

const folder = mkdtempSync(join(tmpdir(), 'records-'))
const store = openStore(join(folder, 'data.jsonl'))
const change = changesOf(store)
const run = commandsOf([noteModule], change)
afterAll(() => {
  store.close()
  rmSync(folder, { recursive: true })
})

const ann = { id: 'ann', kind: 'person', rights: ['read', 'write'] } as const
const ben = { id: 'ben', kind: 'person', rights: ['read'] } as const
change(context => addProject(context, { id: 'p', name: 'Pier', members: [ann, ben] as never }))

const call = (command: string, input: object, who = 'ann') =>
  run(who, `note.${command}`, { placeId: 'p', ...input }) as any
const told = () => store.stream('/streams/project/p').items.slice(1) as { event: string; payload: object }[]

test('a record is made once for its key, changed, moved on, listed and removed, and each is told', () => {
  const first = call('create', { text: 'One', key: 'k', secret: 's' })
  expect(first).toMatchObject({ text: 'One', state: 'open', createdBy: 'ann' })
  expect(first).not.toHaveProperty('secret')
  expect(call('create', { text: 'Two', key: 'k' })).toEqual(first)
  const second = call('create', { text: 'Two' })

  const { id } = first
  expect(call('update', { id, hint: 'h' })).toMatchObject({ text: 'One', hint: 'h' })
  expect(call('update', { id, hint: null }).hint).toBeUndefined()
  call('update', { id, text: 'One' })
  expect(call('finish', { id })).toMatchObject({ state: 'done' })
  expect(() => call('finish', { id })).toThrow(expect.objectContaining({ status: 409, code: 'MOVE_NOT_ALLOWED' }))

  expect(call('list', { limit: 1 })).toEqual([second])
  expect(call('list', { before: `${second.createdAt}|${second.id}` })).toMatchObject([{ id }])
  expect(call('clear', {})).toEqual({ removed: 2 })
  expect(call('clear', {})).toEqual({ removed: 0 })
  expect(told().map(({ event }) => event)).toEqual(['created', 'created', 'updated', 'updated', 'moved', 'cleared'])
  expect(told()[4]).toMatchObject({ payload: { id, from: 'open', state: 'done' } })
})

test('who reads the news later gets a record as it is now, or not at all when it is gone', () => {
  const { id } = call('create', { text: 'The code is 5566' })
  const now = call('update', { id, text: 'See you at four' })
  const news = () =>
    told()
      .filter(({ payload }) => 'id' in payload && payload.id === id)
      .flatMap(item => shownNews(store, 'ben', item) ?? [])
  expect(news()).toMatchObject([{ payload: now }, { payload: now }])
  call('clear', {})
  expect(news()).toEqual([])
})

test('a place’s people read what lies there, and only its writers change it', () => {
  const { id } = call('create', { text: 'Ours' })
  expect(call('get', { id }, 'ben')).toMatchObject({ id })
  expect(() => call('finish', { id }, 'ben')).toThrow('Not allowed')
  expect(() => call('get', { id }, 'eve')).toThrow('Not allowed')
  expect(() => call('get', { id: 'gone' })).toThrow('No such note')
  const followers = () => ['ann', 'ben', 'eve'].filter(who => mayReadTopic(store, who, `changes:${id}`))
  expect(followers()).toEqual(['ann', 'ben'])
  call('clear', { id })
  expect(() => call('get', { id })).toThrow('No such note')
  expect(followers(), 'who hear that it is gone').toEqual(['ann', 'ben'])
})
