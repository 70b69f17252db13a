import { recordsSpec } from '#core/records-spec.ts'
import { wallet } from './contract.ts'

export const walletUsageRecords = recordsSpec(wallet, { records: {}, views: { project: { events: ['recorded'] } } })
