import { recordsSpec } from '#core/records-spec.ts'
import { presence } from './contract.ts'

/** Pages follow bots' anchors, but place none. */
export const presenceRecords = recordsSpec(presence, {
  records: {},
  commands: { heartbeat: {}, goOffline: {}, type: {}, stopTyping: {}, moveCursor: {}, leaveCursor: {} },
  views: {
    snapshot: {
      events: ['statusChanged', 'typingChanged', 'cursorMoved', 'cursorLeft', 'anchorChanged', 'anchorCleared'],
      commands: ['heartbeat', 'goOffline', 'type', 'stopTyping', 'moveCursor', 'leaveCursor'],
    },
  },
})
