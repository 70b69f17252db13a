import { gitHost } from '#modules/git-host/contract.ts'
import { guardAttaching } from '../places/bindings.ts'
import { checkRepository, codeStores, connections, repositoryOf } from '../places/repositories.ts'
import { checkScope, seesScope } from '../places/scopes.ts'
import { defineHandlers } from '../server/handlers.ts'

/** How many repositories GitHub tells at a time. */
const PAGE = 30

guardAttaching('repository', checkRepository)

export const gitHostModule = defineHandlers(gitHost, {
  defaultBranch({ placeId, repository: { host, name, via } }, context) {
    const { store, userId, refuse } = context
    checkScope(context, placeId)
    if (host === 'artifacts') return { branch: 'main' }
    const [branch] = repositoryOf(store, via, name)?.branches ?? []
    if (!branch || !seesScope(store, userId, `server:${via}`)) throw refuse('NOT_FOUND')
    return { branch: branch.name }
  },

  repositories({ placeId, via, page = 1 }, context) {
    checkScope(context, placeId)
    checkScope(context, `server:${via}`)
    const all = connections(context.store).get(via)
    if (!all) throw context.refuse('NOT_CONNECTED')
    const repositories = all
      .slice((page - 1) * PAGE, page * PAGE)
      .map(({ name, private: hidden }) => ({ name, private: hidden }))
    return { repositories, ...(all.length > page * PAGE && { next: page + 1 }) }
  },

  removeStore({ placeId }, context) {
    checkScope(context, placeId, 'write')
    const removed = codeStores(context.store).get(placeId) ? 1 : 0
    codeStores(context.store).remove(placeId)
    return { removed }
  },
})
