import { card } from '#modules/card/contract.ts'
import { threadBranchName } from '#modules/git-host/project-code.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import type { PullRequest } from '#modules/pull-request/data.ts'
import type { Round } from '#modules/review/data.ts'
import type { Thread } from '#modules/thread/data.ts'
import { coordinatorSession } from '../actors/coordinator.ts'
import { write } from '../actors/sessions.ts'
import { putAsk } from '../places/asks.ts'
import { addOutput } from '../places/outputs.ts'
import { observe, openPullRequest } from '../places/pull-requests.ts'
import { reviews, rounds } from '../places/reviews.ts'
import { moveThread, setAside, startThread, workThreads } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import type { Sample } from './parts.ts'
import { threads, type Line, type SampleThread } from './threads.ts'

const REPOSITORY = 'tidepool/app'
const MINUTE_HOURS = 1 / 60

export function fillThreads({ call, change, serverId, projectId, idOf, hoursAgo }: Sample) {
  change(context => {
    const session = coordinatorSession(projectId)
    write(context, session, {
      type: 'message',
      text: 'Where do we stand?',
      by: idOf('mara'),
      messageId: context.newId(),
    })
    write(context, session, { type: 'call', tool: 'thread.list', ok: true })
    write(context, session, {
      type: 'text',
      text: 'One fix is ready for review, one thread waits for Priya, and one is measuring.',
    })
    write(context, session, { type: 'idle' })
  }, hoursAgo(0.3))

  const cards = call(idOf('mara'), card, 'list', { projectId })
  let before = ''
  for (const sample of threads) {
    const id = fillThread(sample, before)
    if (!sample.isSideQuestion) before = id
    const about = cards.find(({ title }) => title === sample.card)
    if (about)
      call(idOf(sample.by), card, 'addThread', { projectId, id: about.id, threadId: id }, hoursAgo(sample.hoursAgo))
  }

  function fillThread(sample: SampleThread, origin: string): string {
    const { title, by, brief, lines, hoursAgo: hours, isSideQuestion } = sample
    const requestedBy = idOf(by)
    const cameFrom = isSideQuestion && { threadId: origin, kind: 'side' as const }
    const started = change(
      context => startThread(context, { projectId, title, requestedBy, brief, ...(cameFrom && { cameFrom }) }),
      hoursAgo(hours),
    )
    const { id } = started
    let passed = MINUTE_HOURS
    const next = () => hoursAgo(Math.max(0, hours - (passed += MINUTE_HOURS)))
    for (const line of lines) change(context => say(context, id, line), next())
    change(context => finish(context, sample, id), next())
    return id
  }

  function say(context: Change, id: string, line: Line) {
    if (typeof line === 'string') write(context, id, { type: 'text', text: line })
    else if ('tool' in line) write(context, id, { type: 'call', ok: !line.error, ...line })
    else write(context, id, { type: 'message', text: line[1], by: idOf(line[0]), messageId: context.newId() })
  }

  function finish(context: Change, { state, by, title, aside, pullRequest, made }: SampleThread, id: string) {
    const createdBy = idOf(by)
    const touched = { lastActiveAt: context.now }
    const known = workThreads.rows(context.store).get(id)
    if (!known) return
    const active = workThreads.change(context, known, touched, 'touched')
    if (made) {
      const [name, text] = made
      const output = { projectId, kind: 'doc', title: name, createdBy, threadId: id } as const
      addOutput(context, output, Buffer.from(`# ${name}\n\n${text}\n`))
    }
    if (pullRequest) openSample(context, active, ...pullRequest)
    if (state === 'working') return
    write(context, id, state === 'failed' ? { type: 'failed' } : { type: 'idle' })
    const mover = state === 'stopped' ? { kind: 'person', id: createdBy } : { kind: 'thread', id }
    const moved = moveThread(context, active, state, mover)
    if (aside) setAside(context, moved, hoursAgo(-aside).toISOString(), createdBy)
    if (state === 'waiting') askAbout(context, id, title, createdBy)
  }

  function askAbout(context: Change, threadId: string, title: string, askedOf: string) {
    putAsk(context, {
      askedBy: { kind: 'thread', id: threadId },
      placeId: threadPlaceId(projectId, threadId),
      alsoIn: projectId,
      askedOf,
      askedFor: askedOf,
      title,
      request: 'Should the cloud get an edge, or be larger?',
      reason: 'An edge keeps the map calm. A larger cloud is easier to press.',
      options: [
        { value: 'edge', label: 'An edge', recommended: true },
        { value: 'larger', label: 'Larger' },
      ],
    })
  }

  function openSample(
    context: Change,
    { id: threadId, title, requestedBy: openedBy }: Thread,
    number: number,
    standing: 'open' | 'merged' | 'conflicted',
  ) {
    const repository = { host: 'github', name: REPOSITORY, via: serverId } as const
    const from = { placeId: projectId, threadId, repository, title, branch: threadBranchName(threadId), base: 'main' }
    const opened = openPullRequest(context, { ...from, number, openedBy }, 'a41c09e')
    const told = { open: {}, merged: { state: 'merged', approved: true }, conflicted: { conflicted: true } } as const
    const known = observe(context, opened, { checks: 'passed', ...told[standing] })
    if (standing === 'open') reviewSample(context, known)
  }

  function reviewSample(context: Change, known: PullRequest) {
    const { threadId, number, title, openedBy: requestedBy, headSha } = known
    const asked = { projectId, title: `Review of #${number}: ${title}`, requestedBy, role: 'review' }
    const reader = startThread(context, asked)
    moveThread(context, reader, 'done', { kind: 'thread', id: reader.id })
    const parties = {
      pullRequestId: known.id,
      placeId: projectId,
      threadId,
      reviewThreadId: reader.id,
      number,
      requestedBy,
    }
    const review = reviews.make(context, parties, 'begun')
    const text = 'Cropping a photo makes a new key too. It should be kept there as well.'
    const path = 'src/photos/edit-photo.ts'
    const findings: Round['findings'] = [{ number: 1, size: 'small', severity: 'medium', path, startLine: 42, text }]
    const round = { ...review, id: `${review.id}:1`, round: 1, headSha, outcome: 'findings', findings } as const
    rounds.make(context, { ...round, reportedAt: context.now }, 'reported')
  }
}
