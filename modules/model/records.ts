import { recordsSpec } from '#core/records-spec.ts'
import { model } from './contract.ts'

export const modelRecords = recordsSpec(model, {
  records: {},
  commands: { setStep: {}, clearStep: {}, set: { direct: true }, clear: {} },
  views: {
    forPlace: { events: ['stepSet', 'stepCleared'], commands: ['setStep', 'clearStep'] },
    list: {},
    status: { events: ['keySet', 'keyCleared'], commands: ['set', 'clear'] },
  },
})
