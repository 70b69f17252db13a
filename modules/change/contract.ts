import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id, trimmedText } from '../fields.ts'
import { offeredAs, offeredOnApproval, onlyBackend } from '../offered.ts'
import * as data from './data.ts'

const { Change, ChangeChapter, ChangeFile, ChangeFinding, ChangeIncident, ChangeReadingGuide, ChangeTriage } = data

const ById = z.object({ id })
const told = { title: data.title, summary: data.summary.optional(), repository: id.optional() }
const pullRequestNumber = Change.shape.pullRequestNumber.unwrap()

const conflict = (message: string) => ({ status: 409, message })
const notFound = { NOT_FOUND: { status: 404, message: 'No landed change with this id' } }

const reads = { effect: 'read', capability: 'change.read' } as const
const writes = { effect: 'write', output: Change, capability: 'change.write' } as const
const lands = { ...writes, emits: ['landed'] } as const
const example = { id: 'change-1' }

/** Each is told to those who follow the change, and to those who follow its place's list. */
const about = (description: string) =>
  ({ description, topic: ['changes:{id}', 'places:{placeId}:changes'], payload: Change }) as const

export const change = defineContract({
  name: 'change',
  description: 'What landed on a repository’s trunk, with its review, its incident and its revert.',
  data: {
    Change,
    ChangeFile,
    ChangeFinding,
    ChangeTriage,
    ChangeChapter,
    ChangeReadingGuide,
    ChangeIncident,
    Gone: data.Gone,
  },
  states: {
    record: 'Change',
    field: 'state',
    list: data.changeStates,
    initial: 'landed',
    // `verify` writes its outcome; only a revert is a move.
    moves: { revert: { from: ['landed', 'verified', 'attention'], to: 'reverted' } },
  },
  requestIds: { keepHours: 24 },
  commands: {
    land: {
      ...lands,
      ...offeredAs('Merged a change onto main', 'Merging a change onto main'),
      description: 'Merge a branch onto the repository’s trunk and record it. A thread’s session lands its own branch.',
      consequence: 'Merges this branch',
      input: z.object({
        placeId: id,
        ...told,
        branch: id.optional(),
        squash: z.boolean().optional().describe('Land the branch as one commit'),
        pullRequestNumber: pullRequestNumber.optional(),
        pullRequestUrl: z.url().optional(),
      }),
      errors: {
        ALREADY_LANDED: conflict('This owner already holds a landed change'),
        NO_REPOSITORY: conflict('This place has no repository to land a change in'),
        NO_BRANCH: { status: 400, message: 'Name the branch to land, or call from a thread session' },
        HOST_REFUSED: conflict('The repository refused to merge the branch onto the trunk'),
      },
      example: { placeId: 'project-1', title: 'Sync photos once', branch: 'sync-once' },
    },
    recordMerge: {
      ...lands,
      description: 'Record a change that landed through a pull request merged on its host.',
      consequence: onlyBackend,
      input: z.object({
        placeId: id,
        threadId: id.optional(),
        ...told,
        branch: id,
        base: id,
        sha: id,
        url: z.url().optional(),
        pullRequestNumber,
        pullRequestUrl: z.url(),
      }),
      errors: { ALREADY_LANDED: conflict('This pull request was already recorded as a landed change') },
      tool: { reason: 'The pull request wiring records a merged pull request on the trunk' },
      cli: true,
      example: {
        placeId: 'project-1',
        branch: 'sync-once',
        base: 'main',
        title: 'Sync photos once',
        sha: '3f1c9ab',
        pullRequestNumber: 12,
        pullRequestUrl: 'https://code.example/tidepool/app/pull/12',
      },
    },
    recordPush: {
      ...lands,
      description: 'Record a push straight to the trunk, with its diff when the commit before it can be reached.',
      consequence: onlyBackend,
      input: z.object({
        placeId: id,
        ...told,
        base: id,
        beforeSha: id.optional(),
        sha: id,
        url: z.url().optional(),
      }),
      errors: { ALREADY_LANDED: conflict('This commit on the default branch was already recorded') },
      tool: { reason: 'Push hooks and webhooks record external commits on the trunk' },
      cli: true,
      example: { placeId: 'project-1', base: 'main', sha: '3f1c9ab', title: 'Sync photos once' },
    },
    triage: {
      ...writes,
      ...offeredAs('Triaged a landed change', 'Triaging a landed change'),
      description: 'Save how a change was judged after it landed.',
      consequence: null,
      input: z.object({ id, triage: ChangeTriage }),
      errors: notFound,
      emits: ['triaged'],
      example: { ...example, triage: { needsReview: false, summary: 'Wording only', model: 'maker/model' } },
    },
    writeGuide: {
      ...writes,
      ...offeredAs('Wrote a change reading guide', 'Writing a change reading guide'),
      description: 'Save the guide that tells a change chapter by chapter.',
      consequence: null,
      input: z.object({ id, guide: ChangeReadingGuide }),
      errors: notFound,
      emits: ['guideWritten'],
      example: {
        ...example,
        guide: {
          whatLanded: ['Photos sync once'],
          worthKnowing: [],
          chapters: [{ title: 'The queue', prose: 'It keeps what it sent.', files: ['src/queue.ts'] }],
        },
      },
    },
    claimIncident: {
      ...writes,
      ...offeredAs('Updated incident status on a change', 'Updating incident status on a change'),
      description: 'Take on what a change broke, or say how far it is, so that everybody works on one incident.',
      consequence: null,
      input: z.object({
        id,
        status: data.IncidentStatus,
        summary: data.incidentSummary,
        botId: id.optional(),
        chatId: id.optional(),
      }),
      errors: {
        ...notFound,
        ALREADY_CLAIMED: conflict('Another bot or person is already handling this change’s incident'),
        ALREADY_REVERTED: conflict('A reverted change cannot have an active incident claimed'),
        INVALID_TRANSITION: conflict('That incident status transition is not allowed'),
      },
      emits: ['incidentUpdated'],
      example: { ...example, status: 'investigating', summary: 'Uploads fail since it landed' },
    },
    verify: {
      ...writes,
      ...offeredAs('Verified a landed change', 'Verifying a landed change'),
      description: 'Record what checks or reviews found in a change, and their outcome.',
      consequence: null,
      input: z.object({
        id,
        pulseId: id.optional(),
        outcome: z.enum(['verified', 'attention']),
        findings: z.array(ChangeFinding),
      }),
      errors: { ...notFound, ALREADY_REVERTED: conflict('A reverted change cannot be verified') },
      emits: ['verified'],
      example: { ...example, outcome: 'verified', findings: [] },
    },
    revert: {
      ...writes,
      ...offeredAs('Reverted a change on the trunk', 'Reverting a change on the trunk'),
      description: 'Take a change back on the trunk.',
      consequence: 'Takes this change back',
      input: z.object({ id, reason: trimmedText(1000).optional() }),
      errors: {
        ...notFound,
        HOST_REFUSED: conflict('The repository could not revert this commit cleanly on the trunk'),
      },
      move: 'revert',
      emits: ['reverted'],
      example: { ...example, reason: 'Uploads fail' },
    },
    get: {
      ...reads,
      ...offeredAs('Read a landed change', 'Reading a landed change'),
      description: 'Show one change with its files, patches and findings.',
      input: ById,
      output: Change,
      errors: notFound,
      example,
    },
    listForPlace: {
      ...reads,
      ...offeredAs('Listed landed changes', 'Listing landed changes'),
      description: 'List a place’s changes, newest first.',
      input: z.object({
        placeId: id,
        limit: z.int().min(1).max(200).optional(),
        before: id.optional().describe('`<landedAt>|<id>` of the oldest change that the caller already has'),
      }),
      output: z.array(Change),
      errors: {},
      example: { placeId: 'project-1' },
    },
    erase: {
      ...offeredOnApproval('Erased a landed change record', 'Erasing a landed change record'),
      description: 'Erase a change’s record. Its commit stays in the repository.',
      consequence: 'Erases the record of this change',
      effect: 'destructive',
      input: ById,
      output: Erased,
      errors: {},
      capability: 'change.write',
      emits: ['erased'],
      example,
    },
  },
  events: {
    landed: about('A change landed on the trunk.'),
    triaged: about('A change was judged.'),
    guideWritten: about('A change’s reading guide was written.'),
    verified: about('The outcome of checks or reviews was recorded.'),
    incidentUpdated: about('A change’s incident was taken on or went on.'),
    reverted: about('A change was taken back on the trunk.'),
    snapshot: about('A change is said again, so that a place’s list can be built anew.'),
    erased: { description: 'A change’s record was erased.', topic: 'changes:{id}', payload: data.Gone },
  },
})
