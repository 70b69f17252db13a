import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { Choice, Credential, Repository } from './data.ts'

export const gitHost = defineContract({
  name: 'gitHost',
  description: 'The hosts that keep the repositories of projects: GitHub, and the service’s own store of code.',
  data: { Repository, Credential, Choice },
  requestIds: { keepHours: 24 },
  commands: {
    defaultBranch: {
      ...offeredAs('Looked up a repository’s branch', 'Looking up a repository’s branch'),
      description: 'Name the branch that a repository starts from.',
      effect: 'read',
      input: z.object({ placeId: id, repository: Repository }),
      output: z.object({ branch: id }),
      errors: { NOT_FOUND: { status: 404, message: 'The host can’t reach this repository' } },
      capability: 'gitHost.read',
      example: { placeId: 'project-1', repository: { host: 'github', name: 'acme/app', via: 's-1' } },
    },
    repositories: {
      ...offeredAs('Looked at the repositories that can be linked', 'Looking at the repositories that can be linked'),
      description: 'List the repositories that a connection reaches, a page at a time, for a person to pick one.',
      effect: 'read',
      input: z.object({ placeId: id, via: id, page: z.int().min(1).max(1000).optional() }),
      output: z.object({
        repositories: z.array(Choice),
        next: z.int().optional().describe('The next page, when there may be more'),
      }),
      errors: { NOT_CONNECTED: { status: 404, message: 'The host has no connection for this server yet' } },
      capability: 'gitHost.read',
      example: { placeId: 'project-1', via: 's-1' },
    },
    removeStore: {
      description:
        'Remove the project’s own store of code, never a repository on GitHub. It answers how many went, so it can be repeated.',
      consequence: 'Deletes this project’s code, which nothing brings back',
      effect: 'destructive',
      input: z.object({ placeId: id }),
      output: Erased,
      errors: {
        NOT_AVAILABLE: { status: 409, message: 'This copy of the app has no store of its own to remove from' },
      },
      capability: 'gitHost.write',
      tool: { reason: 'It holds a person’s code and nothing brings it back, so only a person asks for it' },
      cli: true,
      example: { placeId: 'project-1' },
    },
  },
  events: {},
})
