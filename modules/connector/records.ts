import { recordsSpec } from '#core/records-spec.ts'
import { connector } from './contract.ts'

const answersConnector = { answers: 'Connector' } as const

export const connectorRecords = recordsSpec(connector, {
  records: {
    Connector: { key: 'id', version: 'updatedAt', reads: { get: { id: 'id' } }, upserts: ['created', 'updated'] },
  },
  commands: {
    create: { ...answersConnector, direct: true },
    update: {
      ...answersConnector,
      direct: true,
      optimistic: ({ id, name }, { Connector }) =>
        name !== undefined && Connector?.has(id) && Connector.update(id, row => void (row.name = name)),
    },
    refresh: answersConnector,
    remove: answersConnector,
    discoverAgent: {},
    startSignIn: {},
  },
  views: {
    listForPlace: {
      pages: 'id',
      followsRows: true,
      events: ['created', 'updated', 'erased'],
      commands: ['create', 'update', 'refresh', 'remove'],
    },
  },
})
