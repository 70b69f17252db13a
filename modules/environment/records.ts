import { recordsSpec } from '#core/records-spec.ts'
import { environment } from './contract.ts'

const answersEnvironment = { answers: 'Environment' } as const

export const environmentRecords = recordsSpec(environment, {
  records: {
    Environment: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id', placeId: 'placeId' }, list: { placeId: 'placeId' } },
      upserts: ['created', 'updated'],
    },
    MachineUse: { key: 'id', version: 'at', reads: {}, upserts: ['machineUsed'] },
  },
  commands: {
    create: answersEnvironment,
    update: {
      answers: 'Environment',
      optimistic: ({ id, patch: { name } }, { Environment }) => {
        if (name !== undefined) Environment?.update(id, row => void (row.name = name))
      },
    },
    addSecret: { ...answersEnvironment, direct: true },
    removeSecret: answersEnvironment,
  },
  views: { listMachineUses: { events: ['machineUsed'], commands: ['recordMachineUse'] } },
})
