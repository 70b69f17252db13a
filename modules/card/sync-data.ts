import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, textUpTo, trimmedText } from '../fields.ts'

export const Provider = z.enum(['github', 'linear'])

/** An owner and a name. */
export const repository = z.string().check(z.regex(/^[\w.-]+\/[\w.-]+$/), z.regex(/^(?!.*\.\.)/, 'No parent paths'))

const externalId = filledText(200)
export const shown = {
  key: filledText(64).describe('The issue’s key as shown, such as GH #42'),
  url: filledText(2000),
}
const source = { repo: filledText(200).optional(), teamKey: filledText(64).optional() }

export const ExternalLink = z.object({
  provider: Provider,
  externalId,
  ...shown,
  ...source,
  syncedAt: dateTime,
  lastExternalUpdatedAt: dateTime.optional(),
  lastSyncError: textUpTo(1000).optional(),
})

const synced = { lastSyncedAt: dateTime.optional(), lastError: textUpTo(1000).optional() }

export const GitHubSyncInput = z.object({ enabled: z.boolean(), repo: repository, scope: filledText(128).optional() })
const GitHubSyncSettings = z.object({ ...GitHubSyncInput.shape, ...synced })

const secret = trimmedText(4000)
export const LinearSyncInput = z.object({
  enabled: z.boolean(),
  teamId: trimmedText(128),
  teamKey: trimmedText(32),
  apiKey: secret.optional().describe('It is never answered'),
  webhookSecret: secret.optional().describe('It is never answered'),
  clearApiKey: z.boolean().optional(),
  clearWebhookSecret: z.boolean().optional(),
})

const LinearSyncSettings = z.object({
  enabled: z.boolean(),
  teamId: filledText(128),
  teamKey: filledText(32),
  hasApiKey: z.boolean(),
  hasWebhookSecret: z.boolean(),
  ...synced,
})

/** How a project's issues are kept in step, without any secret. */
export type SyncConfig = z.output<typeof SyncConfig>
export const SyncConfig = z.object({
  projectId: id,
  github: GitHubSyncSettings.optional(),
  githubs: z.array(GitHubSyncSettings).optional(),
  linear: LinearSyncSettings.optional(),
  updatedAt: dateTime,
})

export const apiKey = secret
export const LinearTeam = z.object({ id: filledText(128), key: filledText(32), name: filledText(200) })

/** What the providers tell of issues and comments. */
export const ByExternalIssue = z.object({ projectId: id, provider: Provider, externalId, ...source })
export const ByExternalComment = z.object({
  projectId: id,
  provider: Provider,
  issueExternalId: externalId,
  commentExternalId: externalId,
})

export const SyncImportResult = z.object({
  projectId: id,
  provider: Provider,
  created: count,
  updated: count,
  unchanged: count,
  syncedAt: dateTime,
})
