import { wallet } from '#modules/wallet/contract.ts'
import { usages } from '../places/usage.ts'
import { defineHandlers } from '../server/handlers.ts'
import { feedOnly } from './feed-only.ts'

export const walletModule = defineHandlers(wallet, {
  // Only what runs a step reports its usage, and that runs in here.
  record: feedOnly,
  mine: (paging, context) => usages.page({ ...paging, userId: context.userId }, context),
  project: usages.page,
})
