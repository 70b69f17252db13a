import { recordsSpec } from '#core/records-spec.ts'
import { backgroundMessage } from './contract.ts'

export const backgroundMessageRecords = recordsSpec(backgroundMessage, {
  records: {
    BackgroundMessage: { key: 'id', version: 'sentAt', reads: { get: { id: 'id' } }, upserts: ['sent'] },
  },
  commands: { send: { answers: 'BackgroundMessage' } },
  views: {
    listForPlace: {
      events: ['sent', 'released', 'erased'],
      commands: ['send'],
      // Either end of a message tells the topic of its place.
      topicFields: { toPlace: 'placeId' },
    },
  },
})
