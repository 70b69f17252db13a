import { testContract } from '../testing/test-contract.ts'
import { project } from './contract.ts'

const template = { scopeId: 'server:s', name: 'Phone app' }
const trigger = (repeat: object) => ({
  ...template,
  setup: { triggers: [{ kind: 'schedule', what: 'Sum up', repeat: { every: 'day', timeZone: 'UTC', ...repeat } }] },
})
const environment = (fields: object) => ({ ...template, setup: { environments: [{ name: 'Node', ...fields }] } })

testContract(project, {
  rename: { takes: [{ id: 'p', name: ` ${'n'.repeat(100)} ` }], refuses: [{ id: 'p', name: 'n'.repeat(101) }] },
  addMember: {
    takes: [{ id: 'p', memberId: 'm', kind: 'bot' }],
    refuses: [{ id: 'p', memberId: 'm', kind: 'bot', rights: [] }],
  },
  saveTemplate: {
    takes: [trigger({ time: '07:30' }), environment({ variables: { MODE: '' } })],
    refuses: [
      { ...template, description: 'd'.repeat(501), setup: {} },
      trigger({ time: '24:00' }),
      trigger({ time: '07:30', intervalMinutes: 721 }),
      environment({ variables: { [`${'n'.repeat(201)}`]: '' } }),
      { ...template, setup: { models: [{ step: 'write', model: 'no-provider' }] } },
    ],
  },
})
