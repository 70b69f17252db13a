import { describe, expect, it } from 'vitest'
import { defineContract, type Declaration } from './contract.ts'
import { z } from './zod.ts'

const states = ['open', 'done', 'shut'] as const
const Task = z.object({ id: z.string(), title: z.string().default('Untitled'), state: z.enum(states) })
const byId = z.object({ id: z.string() })

const tasks = {
  name: 'tasks',
  description: 'Things to do.',
  data: { Task },
  requestIds: { keepHours: 24 },
  states: {
    record: 'Task',
    field: 'state',
    list: states,
    initial: 'open',
    // Each move can start only after the one below it.
    moves: { close: { from: ['done'], to: 'shut' }, finish: { from: ['open'], to: 'done' } },
  },
  commands: {
    get: { description: 'Read a task.', effect: 'read', input: byId, output: Task, errors: {} },
    finish: {
      description: 'Finish.',
      effect: 'write',
      consequence: null,
      input: byId,
      output: Task,
      errors: {},
      move: 'finish',
    },
    close: {
      description: 'Close.',
      effect: 'destructive',
      consequence: null,
      output: Task,
      errors: {},
      move: 'close',
      emits: ['changed'],
    },
  },
  events: { changed: { description: 'A task changed.', topic: ['tasks:{id}', 'tasks'], payload: Task } },
} satisfies Declaration

const { get, finish, close } = tasks.commands
const { changed } = tasks.events
const { moves } = tasks.states
const undefinable = z.object({ at: z.date() })
const command = (patch: object) => ({ commands: { get, finish, close: { ...close, ...patch } } })
const machine = (patch: object) => ({ states: { ...tasks.states, ...patch } })

function problemsOf(patch: object): string[] {
  try {
    defineContract({ ...tasks, ...patch })
  } catch (error) {
    return String(error).split('\n  - ')
  }
  return []
}

describe('a sound declaration', () => {
  const contract = defineContract(tasks)

  it('comes back unchanged, sealed and with its JSON Schemas', () => {
    expect(contract).toMatchObject({ ...tasks, '~realtime': 'contract' })
    expect(Object.isFrozen(contract)).toBe(true)
    expect(contract.json.commands.close).toEqual({ input: null, output: contract.json.data.Task })
    expect(contract.json.commands.finish?.input).toEqual({
      type: 'object',
      properties: { id: { type: 'string' } },
      required: ['id'],
    })
    expect(contract.json.events.changed).toMatchObject({ required: ['id', 'title', 'state'] })
  })

  it.each([
    ['only reads need no request ids', { commands: { get }, states: undefined, requestIds: undefined }],
    ['states in another order', machine({ list: ['shut', 'open', 'done'] })],
    ['a payload without declared fields', { events: { changed: { ...changed, payload: z.unknown() } } }],
  ])('%s', (_, patch) => expect(problemsOf(patch)).toEqual([]))
})

describe('a broken declaration', () => {
  it.each<[object, string]>([
    [{ name: 'Tasks' }, 'name "Tasks" has to be one lowercase word or camelCase, such as "tasks"'],
    [{ description: ' ' }, 'description is empty: say what the module is in one sentence'],
    [{ data: { Task, note: Task } }, 'data.note: name a record in PascalCase, such as "Task"'],
    [{ data: { Task, Note: undefinable } }, 'data.Note: Date cannot be represented in JSON Schema'],
    [
      { commands: { ...tasks.commands, Add: get } },
      'commands.Add: name a command with a camelCase verb, such as "create"',
    ],
    [command({ description: '' }), 'commands.close.description is empty: say what it does in one sentence'],
    [command({ effect: 'change' }), 'commands.close.effect has to be read, write or destructive'],
    [
      command({ errors: { MOVE_NOT_ALLOWED: { status: 409, message: 'No' } } }),
      'commands.close.errors lists MOVE_NOT_ALLOWED: leave it out, a command with a move gets it',
    ],
    [command({ emits: ['closed'] }), 'commands.close.emits lists "closed", which is not in events (changed)'],
    [
      { commands: { add: { ...close, move: undefined, emits: [] } }, states: undefined, requestIds: undefined },
      'commands.add writes, so the contract needs requestIds: { keepHours } to say how long a retry is recognised',
    ],
    [
      command({ input: z.union([byId, Task]) }),
      'commands.close.input has to be an object schema, because a write adds requestId to it',
    ],
    [
      command({ input: z.object({ requestId: z.string() }) }),
      'commands.close.input has its own requestId field: remove it, the contract adds it to writes',
    ],
    [
      { commands: { finish: { ...finish, move: 'start' } }, states: undefined },
      'commands.finish.move "start" needs states in the contract',
    ],
    [
      { commands: { ...tasks.commands, start: { ...finish, move: 'start' } } },
      'commands.start.move "start" is not in states.moves (close, finish)',
    ],
    [
      command({ output: byId }),
      'commands.close moves state, so its output has to carry the "state" field: return the Task',
    ],
    [
      { events: { changed, Gone: changed } },
      'events.Gone: name an event with a camelCase past tense, such as "created"',
    ],
    [
      { events: { changed: { ...changed, description: '' } } },
      'events.changed.description is empty: say what happened in one sentence',
    ],
    [
      { events: { changed: { ...changed, topic: [] } } },
      'events.changed.topic is an empty list: name at least one topic',
    ],
    [
      { events: { changed: { ...changed, topic: ['tasks', 'tasks'] } } },
      'events.changed.topic lists a topic twice: each is published once, so list it once',
    ],
    [
      { events: { changed: { ...changed, topic: 'tasks:{id}:{by}' } } },
      'events.changed.topic uses {by}, which is not a payload field (id, title, state)',
    ],
    [
      { events: { changed: { ...changed, topic: ['tasks', 'tasks:{by}'] } } },
      'events.changed.topic[1] uses {by}, which is not a payload field (id, title, state)',
    ],
    [machine({ initial: 'new' }), 'states.initial "new" is not in states.list (open, done, shut)'],
    [
      machine({ moves: { ...moves, finish: { from: [], to: 'done' }, close: { from: ['open'], to: 'shut' } } }),
      'states.moves.finish.from is empty: list the states this move starts from',
    ],
    [
      machine({ moves: { ...moves, close: { from: ['gone'], to: 'shut' } } }),
      'states.moves.close.from lists "gone", which is not in states.list (open, done, shut)',
    ],
    [
      machine({ moves: { ...moves, close: { from: ['done'], to: 'gone' } } }),
      'states.moves.close.to is "gone", which is not in states.list (open, done, shut)',
    ],
    [
      machine({ moves: { ...moves, reopen: { from: ['done'], to: 'open' } } }),
      'states.moves.reopen is not used by any command: attach it to a command or remove it',
    ],
    [
      machine({ moves: { ...moves, close: { from: ['shut'], to: 'done' } } }),
      'states.moves.close is not reachable from states.initial "open"',
    ],
    [machine({ record: 'Note' }), 'states.record "Note" is not a record in data (Task)'],
    [{ data: { Task: byId } }, 'states.field "state" is not a field of Task: add it to the Task schema'],
    [
      { data: { Task: Task.extend({ state: z.enum([...states, 'lost']) }) } },
      'Task.state has to be an enum of exactly states.list (open, done, shut), such as z.enum(states)',
    ],
    [{ requestIds: { keepHours: 0 } }, 'requestIds.keepHours has to be more than 0'],
  ])('%#: %s', (patch, problem) => {
    expect(problemsOf(patch)).toEqual([expect.stringContaining('has 1 problem(s):'), problem])
  })

  it('lists all problems in one error, in the order of the declaration', () => {
    const patch = {
      description: '',
      data: { task: undefinable },
      commands: { add: { ...get, input: undefinable, emits: ['added'] } },
      events: {},
      states: { ...tasks.states, moves: { go: { from: ['a', 'b'], to: 'open' } } },
      requestIds: {},
    }
    expect(problemsOf(patch)).toEqual([
      'Error: contract "tasks" has 10 problem(s):',
      expect.stringMatching(/^description/),
      expect.stringMatching(/^data\.task: name/),
      'data.task: Date cannot be represented in JSON Schema',
      'commands.add.input: Date cannot be represented in JSON Schema',
      'commands.add.emits lists "added", which is not in events (none)',
      expect.stringContaining('lists "a"'),
      expect.stringContaining('lists "b"'),
      expect.stringMatching(/^states\.moves\.go is not used/),
      'states.record "Task" is not a record in data (task)',
      expect.stringMatching(/^requestIds/),
    ])
  })
})
