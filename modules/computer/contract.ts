import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, textUpTo, trimmedText } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { Call, Called, CallKind, Cancelled, Computer, DeviceId, Folder, Here, Outcome, Waiting } from './data.ts'

const ById = z.object({ id })
const OptionalDevice = z.object({
  deviceId: DeviceId.optional().describe('Left out, it is the computer that was seen last'),
})
const OneFolder = z.object({ ...OptionalDevice.shape, folder: Folder })

const noComputer = { NOT_FOUND: { status: 404, message: 'No computer has connected for this person yet' } }
const noCall = { NOT_FOUND: { status: 404, message: 'No call with this id' } }

const freesItself = { never: 'It could let itself into the person’s own computer' } as const
const ownComputers = {
  capability: {
    reason: 'Every command is the person’s own, and their owner holds only their computers, so no right is asked',
  },
  tool: {
    reason:
      'The desktop app on the computer works its own calls and its own folder list. A thread or bot never does, since it could grant itself a folder or answer for the computer',
  },
  cli: true,
} as const

export const computer = defineContract({
  name: 'computer',
  description:
    'A person’s own computers a thread can run on: each device’s folders, online status, and waiting or running calls.',
  data: { Computer, Here, Outcome, Call, Waiting, Called, Cancelled },
  requestIds: { keepHours: 24 },
  commands: {
    connect: {
      ...ownComputers,
      description:
        'The desktop app says it is here. Multiple devices of the same person can stay connected simultaneously, each keyed by its deviceId.',
      consequence: freesItself,
      effect: 'write',
      input: z.object({ deviceId: DeviceId, name: trimmedText(200) }),
      output: Here,
      errors: {},
      cli: { reason: 'Only the desktop app says it is here' },
      emits: ['connected'],
      example: { deviceId: 'install-1', name: 'Ann’s laptop' },
    },
    list: {
      ...ownComputers,
      ...offeredAs('Listed the computers', 'Listing the computers'),
      description: 'List all computers connected for this person, most recently seen first.',
      effect: 'read',
      output: z.array(Here),
      errors: {},
    },
    get: {
      ...ownComputers,
      ...offeredAs('Looked at the computer', 'Looking at the computer'),
      description:
        'Show one computer (by deviceId, or the most recently seen computer): its folders, assigned projects, and online status.',
      effect: 'read',
      input: OptionalDevice,
      output: Here,
      errors: noComputer,
      example: { deviceId: 'install-1' },
    },
    runHere: {
      ...ownComputers,
      description:
        'Run the threads this person starts in a project on a computer, or take that back. Turning it on for one device clears it from other devices.',
      consequence: freesItself,
      effect: 'write',
      input: z.object({ ...OptionalDevice.shape, projectId: id, on: z.boolean() }),
      output: Here,
      errors: noComputer,
      emits: ['changed'],
      example: { deviceId: 'install-1', projectId: 'project-1', on: true },
    },
    allow: {
      ...ownComputers,
      description: 'Add a folder threads may use without asking. Adding one that is there changes nothing.',
      consequence: freesItself,
      effect: 'write',
      input: OneFolder,
      output: Here,
      errors: noComputer,
      emits: ['changed'],
      example: { deviceId: 'install-1', folder: '/Users/ann/code' },
    },
    forget: {
      ...ownComputers,
      description: 'Take a folder off the list. Taking off one that isn’t there changes nothing.',
      consequence: freesItself,
      effect: 'write',
      input: OneFolder,
      output: Here,
      errors: noComputer,
      emits: ['changed'],
      example: { deviceId: 'install-1', folder: '/Users/ann/code' },
    },
    ask: {
      ...ownComputers,
      description:
        'Ask a computer to run a command, read a file, or write one, and push a `called` event so connected apps wake immediately.',
      consequence: freesItself,
      effect: 'write',
      input: z.object({
        deviceId: DeviceId.optional(),
        sessionId: id.optional(),
        kind: CallKind,
        folder: Folder,
        command: id.optional(),
        path: id.optional(),
        content: z.string().optional(),
        timeoutMs: z.int().positive().optional(),
      }),
      output: Call,
      errors: {},
      cli: { reason: 'The backend asks on a thread’s behalf' },
      emits: ['called'],
      example: { sessionId: 'thread-1', kind: 'run', folder: '/Users/ann/code', command: 'git status' },
    },
    cancel: {
      ...ownComputers,
      description:
        'Cancel waiting or running calls by call id, sessionId, or deviceId, and push a `cancelled` event so the desktop runner kills active processes.',
      consequence: freesItself,
      effect: 'write',
      input: z.object({
        id: id.optional(),
        sessionId: id.optional(),
        deviceId: DeviceId.optional(),
        reason: textUpTo(300).optional(),
      }),
      output: z.object({ cancelled: z.array(z.string()) }),
      errors: {},
      cli: { reason: 'The backend cancels on a thread’s behalf when stopped' },
      emits: ['cancelled'],
      example: { sessionId: 'thread-1' },
    },
    waiting: {
      ...ownComputers,
      description: 'The calls still waiting for a device, with the folders the app may work in.',
      effect: 'read',
      input: OptionalDevice,
      output: Waiting,
      errors: noComputer,
      cli: { reason: 'Only the desktop app reads its waiting calls' },
      example: { deviceId: 'install-1' },
    },
    begin: {
      ...ownComputers,
      description:
        'The app took a waiting call and is working on it. A call that is already taken or done isn’t the app’s to run, so it is refused.',
      consequence: freesItself,
      effect: 'write',
      input: ById,
      output: Call,
      errors: {
        ...noCall,
        NOT_WAITING: { status: 409, message: 'The call was already taken, answered or closed, so it must not run' },
      },
      cli: { reason: 'Only the desktop app works its calls' },
      example: { id: 'call-1' },
    },
    answer: {
      ...ownComputers,
      description: 'The app finished a call, or couldn’t do it. A call that is done keeps its first answer.',
      consequence: freesItself,
      effect: 'write',
      input: z.object({ id, outcome: Outcome }),
      output: Call,
      errors: noCall,
      cli: { reason: 'Only the desktop app answers its calls' },
      example: { id: 'call-1', outcome: { stdout: 'ok', exitCode: 0 } },
    },
    result: {
      ...ownComputers,
      description: 'Show one call and its answer, if it has one.',
      effect: 'read',
      input: ById,
      output: Call,
      errors: noCall,
      cli: { reason: 'The backend reads a call’s answer on a thread’s behalf' },
      example: { id: 'call-1' },
    },
  },
  events: {
    connected: {
      description: 'A computer was away and is here, or it was just made. The payload is the computer.',
      topic: 'members:{ownerId}:computers',
      payload: Here,
    },
    changed: {
      description: 'A computer’s folders or projects changed. The payload is the computer after the change.',
      topic: 'members:{ownerId}:computers',
      payload: Here,
    },
    called: {
      description: 'A new call was queued for a computer. Connected desktop apps wake immediately.',
      topic: 'members:{ownerId}:computers',
      payload: Called,
    },
    cancelled: {
      description: 'One or more waiting or running calls were cancelled so desktop runners can kill active processes.',
      topic: 'members:{ownerId}:computers',
      payload: Cancelled,
    },
  },
})
