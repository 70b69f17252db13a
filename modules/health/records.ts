import { recordsSpec } from '#core/records-spec.ts'
import { health } from './contract.ts'

const events = ['pulseRecorded', 'errorReported', 'incidentUpdated', 'removed'] as const
const commands = ['recordPulse', 'reportError', 'updateIncident'] as const

export const healthRecords = recordsSpec(health, {
  records: {},
  commands: { recordPulse: {}, reportError: {}, updateIncident: {} },
  views: {
    listPulses: { events: ['pulseRecorded', 'removed'], commands: ['recordPulse', 'remove'] },
    listIncidents: { events, commands: [...commands, 'remove'] },
    telemetry: { events, commands },
  },
})
