import { gitHost } from '#modules/git-host/contract.ts'
import { codeStores, connections, repositoryOf } from '../places/repositories.ts'
import { mayInScope, seesScope } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers } from '../server/handlers.ts'

/** How many repositories GitHub tells at a time. */
const PAGE = 30

export const gitHostModule = defineHandlers(gitHost, {
  defaultBranch({ placeId, repository: { host, name, via } }, { store, userId, refuse }) {
    if (!seesScope(store, userId, placeId)) throw notAllowed()
    if (host === 'artifacts') return { branch: 'main' }
    const [branch] = repositoryOf(store, via, name)?.branches ?? []
    if (!branch || !seesScope(store, userId, `server:${via}`)) throw refuse('NOT_FOUND')
    return { branch: branch.name }
  },

  repositories({ placeId, via, page = 1 }, { store, userId, refuse }) {
    if (!seesScope(store, userId, placeId) || !seesScope(store, userId, `server:${via}`)) throw notAllowed()
    const all = connections(store).get(via)
    if (!all) throw refuse('NOT_CONNECTED')
    const repositories = all
      .slice((page - 1) * PAGE, page * PAGE)
      .map(({ name, private: hidden }) => ({ name, private: hidden }))
    return { repositories, ...(all.length > page * PAGE && { next: page + 1 }) }
  },

  removeStore({ placeId }, { store, userId }) {
    if (!mayInScope(store, userId, placeId, 'write')) throw notAllowed()
    const removed = codeStores(store).get(placeId) ? 1 : 0
    codeStores(store).remove(placeId)
    return { removed }
  },
})
