import { callContract } from '#frontend/live/contract-call.ts'
import { z } from '#core/zod.ts'
import { capability } from '#modules/capability/contract.ts'
import { gitHost } from '#modules/git-host/contract.ts'
import { serverPlaceId } from '#src/backend/backend-address.ts'
import { isNetworkFailure } from '#src/backend/failure-message.ts'
import { createModulesClient, modulesPost } from '#src/backend/modules/modules-post.ts'
import { perSession } from '#src/lib/session-scope.ts'
import { postedAnswer } from '../new-project/posted-answer.ts'
import { createGitHubConnection, type GitHubAdapter, type GitHubConnection } from './github-connection.ts'

/** How many repositories a full page has. */
const PAGE_SIZE = 30
/** Keeps the ids of one page apart from those of the next. */
const IDS_PER_PAGE = 1_000

const connections = perSession(() => new Map<string, GitHubConnection>())

/** A server's connection is one for all screens that show it: what is done on one stands on the others. */
export function createServerGitHub(serverId: string, viewerId: string, serverSettings?: () => void): GitHubConnection {
  const connection = connections().get(serverId) ?? createGitHubConnection(serverAdapter(serverId, viewerId))
  connections().set(serverId, connection)
  return { ...connection, serverSettings }
}

function serverAdapter(serverId: string, viewerId: string): GitHubAdapter {
  const client = createModulesClient()
  const scope = serverPlaceId(serverId)
  const read = (page: number) => callContract(client, gitHost, 'repositories', { placeId: scope, via: serverId, page })
  return {
    async access() {
      const right = { scopeId: scope, actorId: viewerId, object: scope, relation: 'can_manage_github' }
      try {
        const { allowed } = await callContract(client, capability, 'check', right)
        if (!allowed) return { canManage: false }
      } catch (error) {
        return { canManage: false, isLost: isNetworkFailure(error) }
      }
      try {
        const { repositories } = await read(1)
        const organization = repositories[0]?.name.split('/')[0]
        return {
          canManage: true,
          ...(organization && { organization, generation: `${organization}:${repositories.length}` }),
        }
      } catch (error) {
        return { canManage: true, isLost: isNetworkFailure(error) }
      }
    },
    async repositories(page) {
      const { repositories, next } = await read(page)
      return {
        repositories: repositories.map(({ name, private: isPrivate }, at) => ({
          id: (page - 1) * IDS_PER_PAGE + at + 1,
          fullName: name,
          private: isPrivate,
        })),
        hasMore: next !== undefined || repositories.length >= PAGE_SIZE,
      }
    },
    async connect() {
      const answer = await modulesPost('/api/github-app/setup', { serverId })
      const failed = 'Couldn’t start GitHub connection. Try again.'
      const setup = await postedAnswer(answer, Setup, { failed, unreadable: failed })
      return 'url' in setup ? setup.url : undefined
    },
  }
}

const Setup = z.union([z.object({ url: z.url() }), z.object({ connected: z.literal(true) })])
