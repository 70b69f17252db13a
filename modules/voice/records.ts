import { recordsSpec } from '#core/records-spec.ts'
import { voice } from './contract.ts'

/** Calls change too often for rows of their own. */
export const voiceRecords = recordsSpec(voice, {
  records: {},
  commands: {
    join: {},
    leave: {},
    updateMedia: {},
    moderate: {},
    move: {},
    ackMove: {},
    disconnect: {},
    ring: {},
    decline: {},
  },
  views: {
    roster: {
      events: ['rosterChanged', 'mediaChanged'],
      commands: ['join', 'leave', 'updateMedia', 'moderate', 'disconnect'],
    },
    myModeration: { events: ['moderationChanged'], commands: ['moderate', 'move', 'ackMove'] },
    roomState: {
      events: ['rosterChanged', 'ringChanged', 'mediaChanged'],
      commands: ['join', 'leave', 'ring', 'decline'],
    },
    usage: { events: ['rosterChanged'] },
  },
})
