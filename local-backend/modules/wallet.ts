import { wallet } from '#modules/wallet/contract.ts'
import type { Usage } from '#modules/wallet/data.ts'
import { mayInScope } from '../places/scopes.ts'
import { usages } from '../places/usage.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'

export const walletModule = defineHandlers(wallet, {
  // Only what runs a step reports its usage, and that runs in here.
  record() {
    throw notAllowed()
  },

  mine: (paging, context) => page(context, `usage of ${context.userId}`, { userId: context.userId }, paging),

  project({ projectId, ...paging }, context) {
    if (!mayInScope(context.store, context.userId, projectId, 'read')) throw notAllowed()
    return page(context, `usage in ${projectId}`, { projectId }, paging)
  },
})

function page(
  { store, refuse }: Caller<'INVALID_CURSOR'>,
  list: string,
  wanted: Partial<Pick<Usage, 'userId' | 'projectId'>>,
  paging: { cursor?: string | undefined; limit: number },
) {
  const rows = [...usages(store).values()].filter(
    ({ userId, projectId }) => userId === (wanted.userId ?? userId) && projectId === (wanted.projectId ?? projectId),
  )
  const keyOf = ({ at, stepId }: Usage) => `${at} ${stepId}`
  const found = pageOf({ list, rows, keyOf, newestFirst: true }, paging)
  if (!found) throw refuse('INVALID_CURSOR')
  return found
}
