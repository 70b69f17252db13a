import { z } from '#core/zod.ts'
import { dateTime, id, Party, textUpTo, trimmedText } from '../fields.ts'

export const threadStates = ['working', 'waiting', 'ready', 'done', 'failed', 'stopped'] as const
export const ThreadState = z.enum(threadStates)

export const title = trimmedText(200)
export const brief = textUpTo(20_000)

export const Origin = z.object({
  threadId: id,
  kind: z.enum(['side', 'fork']).describe('A side question, or a fork'),
  messageId: id.optional(),
})

export type Thread = z.output<typeof Thread>
export const Thread = z.object({
  id: z.string(),
  projectId: z.string(),
  title: z.string(),
  state: ThreadState,
  requestedBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
  lastActiveAt: dateTime.optional(),
  asideUntil: dateTime.optional(),
  resolvedIdle: z.literal(true).optional().describe('Nothing new happened for a week, so it was resolved'),
  backAt: dateTime.optional().describe('When it came back from being set aside'),
  cameFrom: Origin.optional(),
  workStartedAt: dateTime.optional().describe('When a side question turned into work'),
  stoppedBy: Party.optional(),
  role: textUpTo(40).optional().describe('The kind of session that runs it'),
  withPictures: z.literal(true).optional().describe('Pictures of the latest message go to it with its brief'),
})

/** What a caller may run on a thread. */
export type ThreadControl = z.output<typeof ThreadControl>
export const ThreadControl = z.enum([
  'rename',
  'ask',
  'answer',
  'markReady',
  'restart',
  'finish',
  'fail',
  'stop',
  'reopen',
  'setAside',
  'bringBack',
])

export type ThreadView = z.output<typeof ThreadView>
export const ThreadView = z.object({
  thread: Thread,
  can: z.array(ThreadControl),
  brief: brief.optional().describe('What it was asked to do'),
})

/** `now` in milliseconds. A thread whose time has come is back, whatever its record still says. */
export const isSetAside = ({ asideUntil }: Pick<Thread, 'asideUntil'>, now: number): boolean =>
  asideUntil !== undefined && Date.parse(asideUntil) > now
