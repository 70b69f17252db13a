import { testContract } from '../testing/test-contract.ts'
import { health } from './contract.ts'

const placeId = 'server:s'
const pulse = { placeId, cause: 'timer', status: 'healthy', summary: 's' }
const check = { name: 'n', kind: 'http', ok: true }
const error = { placeId, source: 'client', fingerprint: 'f', title: 't', summary: 's' }

testContract(health, {
  telemetry: {
    takes: [{ placeId }, { placeId, sinceMinutes: 5 }],
    refuses: [
      { placeId, sinceMinutes: 4 },
      { placeId, sinceMinutes: 1441 },
    ],
  },
  listPulses: {
    refuses: [
      { placeId, limit: 0 },
      { placeId, limit: 101 },
    ],
  },
  recordPulse: {
    takes: [pulse, { ...pulse, checks: Array(50).fill(check) }],
    refuses: [
      { ...pulse, checks: Array(51).fill(check) },
      { ...pulse, changeIds: Array(51).fill('c') },
    ],
  },
  reportError: { takes: [{ ...error, statusCode: 599 }], refuses: [{ ...error, statusCode: 600 }] },
})
