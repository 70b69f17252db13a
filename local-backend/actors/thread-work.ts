import { parseRepositoryKey, repositoryKey } from '#modules/git-host/repository-key.ts'
import { projectStore, threadBranchName } from '#modules/git-host/project-code.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import type { PullRequest } from '#modules/pull-request/data.ts'
import type { Thread } from '#modules/thread/data.ts'
import { asks, closeAsk, putAsk, whenAnswered } from '../places/asks.ts'
import { attachedTo, bindings } from '../places/bindings.ts'
import { addOutput } from '../places/outputs.ts'
import { observe, openPullRequest, pullRequests, runChecks } from '../places/pull-requests.ts'
import { codeStores, newCommit, repositoryOf } from '../places/repositories.ts'
import { briefs, moveThread, workThreads } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import { definePlay } from './plays.ts'
import { stepsOf, write, type Beat } from './sessions.ts'

/*
 * No model runs here, so the threads play a part, and say so. One that is started looks around, asks a question, and
 * makes a document of the answer; in a project with a repository it opens a pull request too. With "fail" in its title
 * or brief it fails, until somebody tries again.
 */
type Part = 'begin' | 'fail' | 'side' | 'task' | 'make' | 'goOn' | 'hear' | 'mend' | 'land'

type Work = {
  readonly threadId: string
  readonly part: Part
  /** An answer or a message, if that is what it works on. */
  readonly words: string
}

type Script = {
  readonly beats: (work: Work) => readonly Beat[]
  /** Where the thread stands after it. */
  readonly ends: Thread['state']
}

const LOOKING_AROUND: readonly Beat[] = [{ tool: 'memory.list' }, { tool: 'file.list' }]

const SCRIPTS: Readonly<Record<Part, Script>> = {
  begin: {
    beats: ({ threadId }) => [
      ...LOOKING_AROUND,
      {
        say: 'I’ve read the brief. No model runs on this machine, so I only play a part: I look around and ask you one thing.',
      },
      { tool: 'web.search', error: 'TIMEOUT' },
      { tool: 'web.search' },
      { tool: 'ask.ask' },
      { run: change => askHowMuch(change, threadId) },
    ],
    ends: 'waiting',
  },
  fail: {
    beats: () => [
      ...LOOKING_AROUND,
      { say: 'You asked me to fail, so I run something that can’t work.' },
      { tool: 'web.fetch', error: 'UNREACHABLE' },
    ],
    ends: 'failed',
  },
  side: {
    beats: () => [
      { tool: 'memory.search' },
      { say: 'Good question. A thread with a model would answer it here; I can only say that I’ve heard it.' },
    ],
    ends: 'done',
  },
  task: {
    beats: ({ threadId }) => [
      { tool: 'card.list' },
      { tool: 'output.attach' },
      { run: change => makeDocument(change, threadId, 'Made on schedule.') },
      { say: 'It’s in the library.' },
    ],
    ends: 'done',
  },
  make: {
    beats: ({ threadId, words }) => [
      { say: `“${words}”, then.` },
      { tool: 'output.attach' },
      { run: change => makeDocument(change, threadId, `The answer was “${words}”.`) },
      { tool: 'pullRequest.open' },
      { run: change => keepCode(change, threadId) },
      { say: 'Done: there’s a document in the library, and the code is on this thread’s branch. Have a look.' },
    ],
    ends: 'ready',
  },
  goOn: {
    beats: () => [...LOOKING_AROUND, { say: 'I went on from where the record stands. This time it worked.' }],
    ends: 'ready',
  },
  hear: {
    beats: ({ words }) => [
      {
        say: `I’ve read “${shortLine(words, 80)}”. A thread with a model would act on it; I only say that it arrived.`,
      },
    ],
    ends: 'ready',
  },
  mend: {
    beats: ({ threadId }) => [
      { say: 'The review found something. I’ll mend it and push.' },
      { run: change => push(change, threadId) },
    ],
    ends: 'ready',
  },
  land: { beats: () => [{ say: 'It’s merged, so I’m done here.' }], ends: 'done' },
}

const playing = definePlay('thread', (work: Work) => {
  const { threadId, part } = work
  const { beats, ends } = SCRIPTS[part]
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
})

const threadOf = ({ store }: Change, id: string) => workThreads.rows(store).get(id)

/** What a thread does first depends on what it is. */
export function beginWork(change: Change, { id: threadId, title, cameFrom }: Thread) {
  const isToFail = /\bfail/i.test(`${title} ${briefs(change.store).get(threadId) ?? ''}`)
  work(change, threadId, cameFrom?.kind === 'side' ? 'side' : isToFail ? 'fail' : 'begin')
}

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
  if (!known || isAtWork(change, id)) return
  dropQuestion(change, id, 'answered in the thread')
  moveThread(change, known, 'working', { kind: 'person', id: by })
  work(change, id, 'hear', text)
}

/** Lets a thread that rests do something about its pull request. */
export function wakeForPullRequest(change: Change, { id, threadId }: PullRequest, part: 'mend' | 'land') {
  const known = threadOf(change, threadId)
  if (known?.state !== 'ready') return
  const messageId = `wake:pullRequest:${id}:${change.newId()}`
  write(change, threadId, { type: 'message', text: part, by: 'pullRequest', messageId })
  moveThread(change, known, 'working', { kind: 'thread', id: threadId })
  work(change, threadId, part)
}

const touch = (change: Change, threadId: string) => {
  const known = threadOf(change, threadId)
  if (known) workThreads.change(change, known, { lastActiveAt: change.now }, 'touched')
}

function askHowMuch(change: Change, threadId: string) {
  const known = threadOf(change, threadId)
  if (!known) return
  const { projectId, title, requestedBy } = known
  putAsk(change, {
    askedBy: { kind: 'thread', id: threadId },
    placeId: threadPlaceId(projectId, threadId),
    alsoIn: projectId,
    askedOf: requestedBy,
    askedFor: requestedBy,
    title: title.slice(0, 100).trim(),
    request: 'How much should I write about it?',
    options: [
      { value: 'short', label: 'A page', recommended: true },
      { value: 'long', label: 'All of it' },
    ],
  })
}

whenAnswered('thread', (change, { askedBy, options, answer }) => {
  const known = threadOf(change, askedBy.id)
  if (known?.state !== 'waiting') return
  const chosen = options.find(({ value }) => answer?.values.includes(value))
  moveThread(change, known, 'working', { kind: 'person', id: answer?.by ?? known.requestedBy })
  work(change, known.id, 'make', chosen?.label)
})

function makeDocument(change: Change, threadId: string, text: string) {
  const known = threadOf(change, threadId)
  if (!known) return
  const { projectId, title, requestedBy: createdBy } = known
  const made = { projectId, kind: 'doc', title, createdBy, threadId, sessionId: `thread:${threadId}` } as const
  addOutput(change, made, Buffer.from(`# ${title}\n\n${text}\n`))
}

/** Opens a pull request where the project has a repository. Otherwise the project keeps the code itself. */
function keepCode(change: Change, threadId: string) {
  const { store, now, newId } = change
  const known = threadOf(change, threadId)
  if (!known) return
  const { projectId: placeId, title, requestedBy } = known
  const keys = attachedTo(store, placeId, 'repository').map(({ thingId }) => parseRepositoryKey(thingId))
  const repository = keys.find(key => key?.host === 'github')
  if (repository) {
    const base = repositoryOf(store, repository.via, repository.name)?.branches[0]?.name ?? 'main'
    const from = { placeId, threadId, repository, title, branch: threadBranchName(threadId), base }
    openPullRequest(change, { ...from, openedBy: requestedBy }, newCommit(newId()))
  } else if (keys.length === 0) {
    const thingId = repositoryKey(projectStore(placeId))
    codeStores(store).put(placeId, true)
    bindings.make(
      change,
      { kind: 'repository', thingId, placeId, attachedBy: requestedBy, attachedAt: now },
      'attached',
    )
  }
}

function push(change: Change, threadId: string) {
  const own = [...pullRequests.rows(change.store).values()].filter(known => known.threadId === threadId)
  const open = own.find(({ state }) => state === 'open')
  if (!open) return
  observe(change, open, { headSha: newCommit(change.newId()), checks: 'running' })
  runChecks(change, open.id)
}
