import { recordsSpec } from '#core/records-spec.ts'
import { trigger } from './contract.ts'

export const triggerRecords = recordsSpec(trigger, {
  records: { Firing: { key: 'id', version: 'at', reads: {}, upserts: ['fired', 'firingSnapshot'] } },
  commands: { create: {}, change: {}, turnOn: {}, pause: {}, remove: {}, fire: {} },
  views: {
    listForPlace: {
      pages: 'createdAt|id',
      events: ['created', 'changed', 'moved', 'removed'],
      commands: ['create', 'change', 'turnOn', 'pause', 'remove', 'fire'],
    },
    listFirings: { events: ['fired'], commands: ['fire'] },
  },
})
