import { recordsSpec } from '#core/records-spec.ts'
import { pullRequest } from './contract.ts'

const commands = ['refresh', 'merge', 'askReview'] as const

export const pullRequestRecords = recordsSpec(pullRequest, {
  records: {
    PullRequest: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id' } },
      upserts: ['opened', 'changed'],
      removes: ['removed'],
    },
  },
  commands: { refresh: {}, merge: {}, askReview: {} },
  views: {
    get: { events: ['opened', 'changed', 'reviewAsked'], commands },
    listForPlace: { pages: 'createdAt|id', events: ['opened', 'changed', 'reviewAsked', 'removed'], commands },
  },
})
