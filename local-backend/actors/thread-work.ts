import type { PullRequest } from '#modules/pull-request/data.ts'
import { isSetAside, type Thread } from '#modules/thread/data.ts'
import { asks, closeAsk, whenAnswered } from '../places/asks.ts'
import { isPaused } from '../places/triggers.ts'
import { briefs, moveThread, workThreads } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import type { Store } from '../server/store.ts'
import { definePlay } from './plays.ts'
import { sayOnce, stepsOf, write } from './sessions.ts'
import { scripts, threadOf, type Part, type Work } from './thread-scripts.ts'

const playing = definePlay('thread', stepsOfWork, (store, { threadId }) => isHeld(store, threadId))

function stepsOfWork(work: Work) {
  const { threadId, part } = work
  const { beats, ends } = scripts[part]
  return stepsOf({
    session: threadId,
    goesOn: change => threadOf(change, threadId)?.state === 'working',
    beats: [{ run: change => touch(change, threadId) }, ...beats(work)],
    last(change) {
      const known = threadOf(change, threadId)
      if (ends === 'failed') write(change, threadId, { type: 'failed' })
      if (known) moveThread(change, known, ends, { kind: 'thread', id: threadId })
    },
  })
}

/** Nobody works in a paused project. */
export function isHeld(store: Store, threadId: string): boolean {
  const known = workThreads.rows(store).get(threadId)
  return known !== undefined && isPaused(store, known.projectId)
}

/** What a thread does first depends on what it is. */
export function beginWork(change: Change, known: Thread) {
  const isToFail = /\bfail/i.test(`${known.title} ${briefs(change.store).get(known.id) ?? ''}`)
  work(change, known.id, isToFail ? 'fail' : isSideQuestion(known) ? 'side' : 'begin')
}

export const workAgain = (change: Change, known: Thread) =>
  work(change, known.id, isSideQuestion(known) ? 'side' : 'goOn')

/** One that only answers. It may turn into work later. */
const isSideQuestion = ({ cameFrom, workStartedAt }: Thread) => cameFrom?.kind === 'side' && !workStartedAt

export function work(change: Change, threadId: string, part: Part, words = '') {
  playing.begin(change, threadId, { threadId, part, words })
}

export const isAtWork = ({ store }: Change, threadId: string) => playing.isOn(store, threadId)

export function pauseWork(change: Change, threadId: string) {
  if (isAtWork(change, threadId)) write(change, threadId, { type: 'stopped' })
  playing.end(change, threadId)
}

/** Takes back the question on which a thread waits. */
export function dropQuestion(change: Change, threadId: string, outcome: string) {
  for (const ask of asks.rows(change.store).values()) {
    const isItsOwn = ask.askedBy.kind === 'thread' && ask.askedBy.id === threadId
    if (isItsOwn && ask.state === 'waiting') closeAsk(change, ask, { outcome }, 'withdrawn')
  }
}

/** A message brings a thread back to work. One that is at work reads it on the way. */
export function hearInThread(change: Change, { id }: Thread, by: string, text: string) {
  const known = threadOf(change, id)
  if (isHeld(change.store, id)) sayOnce(change, id, 'This project is paused. I’ll read that when somebody resumes it.')
  if (!known || isAtWork(change, id)) return
  dropQuestion(change, id, 'answered in the thread')
  moveThread(change, known, 'working', { kind: 'person', id: by })
  // This is written again with each step, and no more of a long text is quoted.
  work(change, id, 'hear', shortLine(text, 80))
}

/** Lets a thread that rests do something about its pull request. */
export function wakeForPullRequest(change: Change, { id, threadId }: PullRequest, part: 'mend' | 'land') {
  const known = threadOf(change, threadId)
  if (known?.state !== 'ready' || (part === 'mend' && isSetAside(known, Date.parse(change.now)))) return
  const messageId = `wake:pullRequest:${id}:${change.newId()}`
  write(change, threadId, { type: 'message', text: part, by: 'pullRequest', messageId })
  moveThread(change, known, 'working', { kind: 'thread', id: threadId })
  work(change, threadId, part)
}

const touch = (change: Change, threadId: string) => {
  const known = threadOf(change, threadId)
  if (known) workThreads.change(change, known, { lastActiveAt: change.now }, 'touched')
}

whenAnswered('thread', (change, { askedBy, options, answer }) => {
  const known = threadOf(change, askedBy.id)
  if (known?.state !== 'waiting') return
  const chosen = options.find(({ value }) => answer?.values.includes(value))
  moveThread(change, known, 'working', { kind: 'person', id: answer?.by ?? known.requestedBy })
  work(change, known.id, 'make', chosen?.label)
})
