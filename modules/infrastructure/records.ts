import { recordsSpec } from '#core/records-spec.ts'
import { infrastructure } from './contract.ts'

export const infrastructureRecords = recordsSpec(infrastructure, {
  records: {},
  commands: { save: {}, saveView: {}, deleteView: {} },
  views: {
    get: { events: ['saved', 'scanFinished', 'cloudflareInventoryUpdated', 'removed'], commands: ['save'] },
    views: { events: ['viewSaved', 'viewDeleted', 'removed'], commands: ['saveView', 'deleteView'] },
    operationReceipts: { events: ['operationFinished'] },
  },
})
