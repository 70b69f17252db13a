import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id, textUpTo, trimmedText } from '../fields.ts'
import { Repository } from '../git-host/data.ts'
import { offeredAs, offeredOnApproval, onlyBackend } from '../offered.ts'
import { newestFirstByTime } from '../paging.ts'
import { ChangeKind, Checks, PullRequest, pullRequestStates, Reading, title } from './data.ts'

const ById = z.object({ id })
const repository = trimmedText(200).describe('Its full name, when it isn’t the first one of the thread’s place')

const notFound = { NOT_FOUND: { status: 404, message: 'No pull request with this id' } }

const writing = { effect: 'write', output: PullRequest, capability: 'pullRequest.write' } as const
const reading = { effect: 'read', capability: 'pullRequest.read' } as const
const example = { id: 'pr-1' }

const onLists = ['pull-requests:{id}', 'places:{placeId}:pullRequests'] as const
const topic = [...onLists, 'threads:{threadId}:pullRequest'] as const

export const pullRequest = defineContract({
  name: 'pullRequest',
  description: 'The pull requests that a project’s threads opened, and where each stands.',
  data: { PullRequest, Reading, Repository },
  states: {
    record: 'PullRequest',
    field: 'state',
    list: pullRequestStates,
    initial: 'open',
    moves: { merge: { from: ['open'], to: 'merged' } },
  },
  requestIds: { keepHours: 24 },
  commands: {
    open: {
      ...writing,
      description:
        'Open a pull request from the calling thread’s branch. While one is open it is answered; after it merged or closed a new one starts.',
      consequence: 'Opens a pull request as you',
      input: z.object({ title, body: textUpTo(20_000).optional(), repository: repository.optional() }),
      errors: {
        NOT_A_THREAD: { status: 403, message: 'Only a session of the thread’s own project opens its pull request' },
        NO_REPOSITORY: { status: 409, message: 'This thread has no repository to open a pull request in' },
        NOT_SUPPORTED: { status: 409, message: 'This repository’s host has no pull requests' },
        HOST_REFUSED: { status: 409, message: 'The host refused to open it. Push the thread’s branch first' },
      },
      tool: { needsApproval: false, did: 'Opened a pull request', doing: 'Opening a pull request' },
      cli: { reason: 'Only a thread’s own session opens its pull request' },
      emits: ['opened'],
      example: { title: 'Add a sign-in page' },
    },
    bind: {
      ...writing,
      description: 'Follow an existing pull request for the calling thread, with its checks, reviews and merge.',
      consequence: null,
      input: z.object({
        number: z.int().min(1),
        branch: z.string().check(z.trim(), z.minLength(1)).optional(),
        repository: repository.optional(),
      }),
      errors: {
        NOT_A_THREAD: { status: 403, message: 'Only a session of the thread’s own project binds a pull request' },
        NO_REPOSITORY: { status: 409, message: 'This thread has no repository to bind a pull request in' },
        HOST_UNREACHABLE: { status: 502, message: 'The host didn’t find that pull request' },
      },
      tool: { needsApproval: false, did: 'Bound a pull request', doing: 'Binding a pull request' },
      cli: { reason: 'Only a thread’s own session binds a pull request' },
      emits: ['opened'],
      example: { number: 42 },
    },
    get: {
      ...offeredAs('Looked at a pull request', 'Looking at a pull request'),
      ...reading,
      description: 'Show one pull request as it was last read.',
      input: ById,
      output: PullRequest,
      errors: notFound,
      example,
    },
    listForPlace: {
      ...offeredAs('Listed pull requests', 'Listing pull requests'),
      ...reading,
      description: 'List a project’s pull requests, newest first.',
      input: z.object({ placeId: id, ...newestFirstByTime }),
      output: z.array(PullRequest),
      errors: {},
      example: { placeId: 'project-1' },
    },
    refresh: {
      ...offeredAs('Refreshed a pull request', 'Refreshing a pull request'),
      ...writing,
      description: 'Read a pull request from its host now.',
      consequence: null,
      input: ById,
      errors: { ...notFound, HOST_UNREACHABLE: { status: 502, message: 'The host didn’t answer' } },
      emits: ['changed'],
      example,
    },
    observe: {
      ...writing,
      description: 'Bring a pull request in line with a reading from its host. The same reading again changes nothing.',
      consequence: onlyBackend,
      input: ById.extend({ reading: Reading }),
      errors: notFound,
      tool: {
        reason: 'The wiring reports what the host says. A thread or a bot saying it would be taking its own word',
      },
      cli: { reason: 'The wiring reports what the host says' },
      emits: ['changed'],
      example: {
        ...example,
        reading: {
          state: 'open',
          headSha: '9f2c1e7',
          checks: 'passed',
          title: 'Add a sign-in page',
          readAt: '2026-11-27T16:00:00.000Z',
        },
      },
    },
    merge: {
      ...offeredAs('Merged a pull request', 'Merging a pull request'),
      ...writing,
      description: 'Ask the host to merge once. One that is merged already is answered as it is.',
      consequence: 'Merges this pull request',
      input: ById.extend({ headSha: id.optional().describe('The head on which it was decided') }),
      errors: { ...notFound, HOST_REFUSED: { status: 409, message: 'The host held the merge back' } },
      move: 'merge',
      emits: ['changed'],
      example,
    },
    askReview: {
      ...offeredAs('Asked for a review', 'Asking for a review'),
      ...writing,
      description: 'Ask for a review. Asking again starts nothing a second time.',
      consequence: null,
      input: ById,
      errors: { ...notFound, NOT_OPEN: { status: 409, message: 'Only an open pull request is reviewed' } },
      emits: ['reviewAsked'],
      example,
    },
    remove: {
      ...offeredOnApproval('Removed a pull request’s record', 'Removing a pull request’s record'),
      ...writing,
      description: 'Remove the record of a pull request and stop watching it.',
      consequence: 'Removes the record of this pull request',
      effect: 'destructive',
      input: ById,
      output: Erased,
      errors: {},
      emits: ['removed'],
      example,
    },
  },
  events: {
    removed: {
      description: 'The record of a pull request was removed.',
      topic: onLists,
      payload: z.object({ id: z.string(), placeId: z.string() }),
    },
    opened: { description: 'A thread opened or bound a pull request.', topic, payload: PullRequest },
    snapshot: {
      description: 'The pull request as it is, said again so that a list can be rebuilt.',
      topic: 'places:{placeId}:pullRequests',
      payload: PullRequest,
    },
    reviewAsked: { description: 'Somebody asked for a review.', topic, payload: PullRequest },
    changed: {
      description: 'The host said something new. The payload is the pull request after that, with all differences.',
      topic,
      payload: PullRequest.extend({
        what: z.array(ChangeKind).min(1),
        was: Checks.describe('How the checks stood before'),
      }),
    },
  },
})
