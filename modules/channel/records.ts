import { recordsSpec } from '#core/records-spec.ts'
import { channel } from './contract.ts'

const settings = ['rename', 'setTopic', 'configure', 'move', 'archive'] as const

/** Screens read channels, pins and threads through views. */
export const channelRecords = recordsSpec(channel, {
  records: {},
  commands: {
    create: {},
    rename: {},
    setTopic: {},
    configure: {},
    move: {},
    archive: {},
    pin: {},
    markRead: {},
    createThread: {},
    updateThread: {},
  },
  views: {
    list: { events: ['created', 'changed'], commands: ['create', ...settings] },
    get: { events: ['changed'], commands: settings },
    pins: { events: ['pinned'], commands: ['pin'] },
    listThreads: { events: ['threadChanged'], commands: ['createThread', 'updateThread'] },
  },
})
