import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { ByCard, ByProject, example, notFound } from './command-parts.ts'
import { Card } from './data.ts'
import * as data from './sync-data.ts'

const { GitHubSyncInput, LinearSyncInput, LinearTeam, Provider, SyncConfig, SyncImportResult } = data

const outOfReach = {
  SYNC_NOT_CONFIGURED: { status: 409, message: 'Issue sync is not configured for this provider' },
  SYNC_FAILED: { status: 502, message: 'Could not reach the external issue provider' },
}

export const syncCommands = {
  getSync: {
    ...offeredAs('Checked issue sync settings', 'Checking issue sync settings'),
    description: 'Read how a project’s issues are kept in step, without any secret.',
    effect: 'read',
    input: ByProject,
    output: SyncConfig,
    errors: {},
    capability: 'card.read',
    example: { projectId: 'project-1' },
  },
  configureSync: {
    description:
      'Set up how issues are kept in step with GitHub or Linear, with write-only credentials. Null disconnects a provider; one left out stays as it is.',
    consequence: 'Changes which issues are shared with GitHub or Linear',
    effect: 'write',
    input: z.object({
      projectId: id,
      github: GitHubSyncInput.nullish(),
      githubs: z.array(GitHubSyncInput).optional(),
      linear: LinearSyncInput.nullish(),
    }),
    output: SyncConfig,
    errors: {},
    capability: 'card.sync',
    tool: { reason: 'A project editor manages sync settings and write-only credentials in the settings' },
    cli: true,
    emits: ['syncConfigured'],
    example: { projectId: 'project-1', github: { enabled: true, repo: 'tidepool/app' } },
  },
  listLinearTeams: {
    description: 'List the Linear teams that the given key, else the project’s own, can reach. The key isn’t stored.',
    effect: 'read',
    input: z.object({ projectId: id, apiKey: data.apiKey.optional() }),
    output: z.array(LinearTeam),
    errors: outOfReach,
    capability: 'card.sync',
    tool: { reason: 'A project editor uses it while setting up sync' },
    cli: true,
    example: { projectId: 'project-1' },
  },
  importExternal: {
    ...offeredAs('Imported external issues', 'Importing external issues'),
    description: 'Bring the issues of the configured repository or team onto the board.',
    consequence: null,
    effect: 'write',
    input: z.object({
      projectId: id,
      provider: Provider,
      repo: data.repository.optional(),
      limit: z.int().min(1).max(200).optional(),
    }),
    output: SyncImportResult,
    errors: outOfReach,
    capability: 'card.sync',
    emits: ['updated', 'recorded', 'syncConfigured'],
    example: { projectId: 'project-1', provider: 'github' },
  },
  unlinkExternal: {
    ...offeredAs('Unlinked an external issue', 'Unlinking an external issue'),
    description: 'Take the link to an issue elsewhere off a card.',
    consequence: 'Ends this card’s link to the issue elsewhere',
    effect: 'write',
    input: ByCard,
    output: Card,
    errors: notFound,
    capability: 'card.sync',
    emits: ['updated', 'recorded'],
    example,
  },
} as const satisfies Record<string, CommandSpec>
