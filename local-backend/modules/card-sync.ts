import type { card } from '#modules/card/contract.ts'
import type { syncCommands } from '#modules/card/sync-commands.ts'
import type { SyncConfig } from '#modules/card/sync-data.ts'
import type { Handlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { cardFor, changeCard, projectFor } from './card-access.ts'

/** Keys and secrets aren't kept: nothing here asks other services. */
const settings = (store: Store) => store.table<SyncConfig>('cardSync')

export const syncHandlers: Pick<Handlers<typeof card>, keyof typeof syncCommands> = {
  getSync({ projectId }, context) {
    const { createdAt: updatedAt } = projectFor(context, projectId, 'read')
    return settings(context.store).get(projectId) ?? { projectId, updatedAt }
  },

  configureSync({ projectId, github, githubs, linear }, context) {
    projectFor(context, projectId, 'write')
    const { store, now, emit } = context
    const known = settings(store).get(projectId)
    const config: SyncConfig = { ...known, projectId, updatedAt: now }
    if (github !== undefined) config.github = github ?? undefined
    if (githubs) config.githubs = githubs
    if (linear === null) delete config.linear
    if (linear) {
      const { apiKey, webhookSecret, clearApiKey, clearWebhookSecret, ...shown } = linear
      const hasApiKey = !clearApiKey && (apiKey !== undefined || known?.linear?.hasApiKey === true)
      const hasWebhookSecret =
        !clearWebhookSecret && (webhookSecret !== undefined || known?.linear?.hasWebhookSecret === true)
      config.linear = { ...shown, hasApiKey, hasWebhookSecret }
    }
    settings(store).put(projectId, config)
    emit('syncConfigured', config)
    return config
  },

  listLinearTeams({ projectId, apiKey }, context) {
    projectFor(context, projectId, 'write')
    const hasKey = apiKey ?? settings(context.store).get(projectId)?.linear?.hasApiKey
    throw context.refuse(hasKey ? 'SYNC_FAILED' : 'SYNC_NOT_CONFIGURED')
  },

  importExternal({ projectId, provider }, context) {
    projectFor(context, projectId, 'write')
    const { github, githubs = [], linear } = settings(context.store).get(projectId) ?? {}
    const isConfigured = provider === 'linear' ? linear?.hasApiKey : (github ?? githubs[0])
    throw context.refuse(isConfigured ? 'SYNC_FAILED' : 'SYNC_NOT_CONFIGURED')
  },

  unlinkExternal(on, context) {
    const known = cardFor(context, on, 'write')
    return changeCard(context, known, { external: undefined, externals: undefined }, 'unlinked', known.external?.key)
  },
}
