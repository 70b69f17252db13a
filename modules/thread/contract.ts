import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { dateTime, Erased, id, trimmedText } from '../fields.ts'
import { offeredAs, offeredOnApproval, onlyBackend } from '../offered.ts'
import { ById, changing, example, notFound } from './command-parts.ts'
import { brief, Origin, Thread, ThreadState, ThreadView, title } from './data.ts'
import { endMoves, states, workMoves } from './move-commands.ts'

const reading = { effect: 'read', capability: 'thread.read', input: ById, errors: notFound, example } as const
const by = z.string()
const topic = ['threads:{id}', 'projects:{projectId}:threads'] as const

export const thread = defineContract({
  name: 'thread',
  description: 'A worker on one piece of a project. It holds the thread’s record and where its work stands.',
  data: { Thread, ThreadView },
  states,
  requestIds: { keepHours: 24 },
  commands: {
    start: {
      ...offeredAs('Started a thread', 'Starting a thread'),
      ...changing,
      description:
        'Start a thread in a project. It starts working. With `from`, it’s a side question or a fork of another thread in the same project. An optional brief says what it was asked to do: it is kept apart from the thread’s record, set once, and the thread reads it first. Events and lists leave it out, and `view` gives it. An optional role says what kind of session the wiring starts for it; it is kept on the thread’s record, set once, and the public door refuses a call that sets one. Pass `withPictures: true` when the person’s latest message to you came with pictures the thread needs: they go to the thread with its brief.',
      consequence: null,
      input: z.object({
        projectId: id,
        title,
        brief: brief.optional(),
        from: Origin.optional(),
        role: trimmedText(40).optional(),
        withPictures: z.literal(true).optional(),
      }),
      errors: {
        ALREADY_STARTED: { status: 409, message: 'This owner already holds a thread' },
        ORIGIN_NOT_FOUND: { status: 404, message: 'No thread like that to start from in this project' },
        DAILY_LIMIT: {
          status: 429,
          message:
            'This project has started 500 threads in the last 24 hours, which is the daily limit. No more start until some of them are a day old. Say so once in the project chat; messages there still reach you and running threads keep going',
        },
      },
      emits: ['started'],
      example: {
        projectId: 'p-1',
        title: 'Add a sign-in page',
        brief: 'Add a sign-in page that takes an email and sends a code.',
      },
    },
    rename: {
      ...offeredAs('Renamed a thread', 'Renaming a thread'),
      ...changing,
      description: 'Give a thread a new title.',
      consequence: null,
      input: ById.extend({ title }),
      emits: ['renamed'],
      example: { ...example, title: 'Add a sign-in page with email codes' },
    },
    ...workMoves,
    takeWork: {
      ...offeredAs('Took on the work', 'Taking on the work'),
      ...changing,
      description:
        'Say that this side question has turned into work: you need to change something, not only answer. It shows in the project’s list from then on. A thread that isn’t a side question, or already took work, is returned as it is.',
      consequence: null,
      emits: ['workStarted'],
      example: { id: 'th-2' },
    },
    touch: {
      ...changing,
      description: 'Record that a thread just did something. A repeat inside a minute changes nothing.',
      consequence: onlyBackend,
      errors: {
        ...notFound,
        NOT_THE_SESSION: { status: 403, message: 'Only the thread’s own session records its activity' },
      },
      tool: {
        reason: 'The engine records it after each step. A person’s screen and a bot’s own tools don’t offer it',
      },
      cli: { reason: 'The engine records it after each step' },
      emits: ['touched'],
    },
    setAside: {
      ...offeredAs('Set a thread aside', 'Setting a thread aside'),
      ...changing,
      description:
        'Set a thread aside until a time. It keeps its state, an open question stays open but isn’t counted, and nothing starts a run until a person’s message, “bring back” or the time brings it back. A working, waiting or ready thread can be set aside. A second call changes the time.',
      consequence: null,
      input: ById.extend({ until: dateTime }),
      errors: {
        ...notFound,
        NOT_SET_ASIDE_FROM_HERE: {
          status: 409,
          message: 'Only a working, waiting or ready thread can be set aside',
        },
        REMINDER_REFUSED: {
          status: 403,
          message: 'The reminder that brings the thread back couldn’t be made, so the thread was not set aside',
        },
        UNTIL_NOT_IN_FUTURE: {
          status: 400,
          message: 'A thread can only be set aside until a time that hasn’t come yet',
        },
      },
      emits: ['asideChanged'],
      example: { ...example, until: '2026-12-01T14:00:00.000Z' },
    },
    bringBack: {
      ...offeredAs('Brought a thread back', 'Bringing a thread back'),
      ...changing,
      description:
        'Bring a set-aside thread back, to the state it was in. A thread that isn’t set aside is left as it is.',
      consequence: null,
      emits: ['asideChanged'],
    },
    ...endMoves,
    get: {
      ...offeredAs('Looked at a thread', 'Looking at a thread'),
      ...reading,
      description: 'Show one thread.',
      output: Thread,
    },
    view: {
      ...offeredAs('Read a thread', 'Reading a thread'),
      ...reading,
      description: 'Show one thread with the commands this caller may run on it now, for a screen to offer.',
      output: ThreadView,
    },
    remove: {
      ...offeredOnApproval('Removed a thread', 'Removing a thread'),
      ...changing,
      description:
        'Remove a finished thread: its record and its brief leave the owner, and a `removed` event tells the lists. Only a thread that is done, failed or stopped can be removed. A thread that isn’t there answers 0, so a repeat after a stop halfway finishes the job. The answer counts the rows that went, never their words.',
      consequence: 'Deletes this thread',
      effect: 'destructive',
      output: Erased,
      errors: { NOT_FINISHED: { status: 409, message: 'The thread is still going. Stop it first' } },
      emits: ['removed'],
    },
    list: {
      ...offeredAs('Looked at the threads', 'Looking at the threads'),
      ...reading,
      description: 'List the threads in a project, last changed first.',
      input: z.object({ projectId: id }),
      output: z.array(Thread),
      errors: {},
      example: { projectId: 'p-1' },
    },
  },
  events: {
    started: { description: 'A thread was started.', topic, payload: Thread },
    snapshot: {
      description:
        'The thread as its owner holds it now, said again so a list can be rebuilt. Nothing happened, so nothing acts on it.',
      topic,
      payload: Thread,
    },
    renamed: { description: 'A thread got a new title.', topic, payload: Thread },
    restarted: { description: 'A working thread’s run was started again.', topic, payload: Thread },
    touched: { description: 'A thread did something, so its last activity changed.', topic, payload: Thread },
    workStarted: {
      description: 'A side question turned into work. The payload is the thread after the change.',
      topic,
      payload: Thread,
    },
    asideChanged: {
      description:
        'A thread was set aside, its time changed, or it was brought back. The payload is the thread after the change, and `by` names who made it.',
      topic,
      payload: Thread.extend({ by }),
    },
    removed: {
      description:
        'A thread was removed. It names the thread and its project and says nothing else, so a list can drop it and remember it is gone.',
      topic,
      payload: z.object({ id: z.string(), projectId: z.string() }),
    },
    moved: {
      description:
        'A thread moved from one state to another. The payload is the thread after the move, and `by` names who moved it.',
      topic,
      payload: Thread.extend({ from: ThreadState, by }),
    },
  },
})
