import { parseRepositoryKey } from '#modules/git-host/repository-key.ts'
import { threadBranchName } from '#modules/git-host/project-code.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import type { Thread } from '#modules/thread/data.ts'
import { putAsk } from '../places/asks.ts'
import { attachedTo, keepOwnCode } from '../places/bindings.ts'
import { addOutput } from '../places/outputs.ts'
import { observe, openPullRequest, pullRequests, runChecks } from '../places/pull-requests.ts'
import { newCommit, repositoryOf } from '../places/repositories.ts'
import { threadRepositories, workThreads } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import type { Beat } from './sessions.ts'

/*
 * No model runs here, so the threads play a part, and say so. One that is started looks around, asks a question, and
 * makes a document of the answer; in a project with a repository it opens a pull request too. With "fail" in its title
 * or brief it fails, until somebody tries again.
 */
export type Part = 'begin' | 'fail' | 'side' | 'task' | 'make' | 'goOn' | 'hear' | 'mend' | 'land'

export type Work = {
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

export const scripts: Readonly<Record<Part, Script>> = {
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

export const threadOf = ({ store }: Change, id: string) => workThreads.rows(store).get(id)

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

function makeDocument(change: Change, threadId: string, text: string) {
  const known = threadOf(change, threadId)
  if (!known) return
  const { projectId, title, requestedBy: createdBy } = known
  const made = { projectId, kind: 'doc', title, createdBy, threadId, sessionId: `thread:${threadId}` } as const
  addOutput(change, made, Buffer.from(`# ${title}\n\n${text}\n`))
}

/** Opens a pull request where the project has a repository. Otherwise the project keeps the code itself. */
function keepCode(change: Change, threadId: string) {
  const { store, newId } = change
  const known = threadOf(change, threadId)
  if (!known) return
  const { projectId: placeId, title, requestedBy } = known
  const attached = attachedTo(store, placeId, 'repository').map(({ thingId }) => thingId)
  const began = threadRepositories(store).get(threadId) ?? []
  const keys = [began, attached].flat().map(parseRepositoryKey)
  const repository = keys.find(key => key?.host === 'github')
  if (repository) {
    const base = repositoryOf(store, repository.via, repository.name)?.branches[0]?.name ?? 'main'
    const from = { placeId, threadId, repository, title, branch: threadBranchName(threadId), base }
    openPullRequest(change, { ...from, openedBy: requestedBy }, newCommit(newId()))
  } else if (keys.length === 0) keepOwnCode(change, placeId, requestedBy)
}

function push(change: Change, threadId: string) {
  const own = [...pullRequests.rows(change.store).values()].filter(known => known.threadId === threadId)
  const open = own.find(({ state }) => state === 'open')
  if (!open) return
  observe(change, open, { headSha: newCommit(change.newId()), checks: 'running' })
  runChecks(change, open.id)
}
