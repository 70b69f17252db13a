import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { capability } from '../capability/contract.ts'
import { member } from '../member/contract.ts'
import { channel } from './contract.ts'

/** A private channel comes and goes with the viewer's own rights and roles. */
const others = [
  newsOf(capability, ['granted', 'revoked'], { scopeId: ({ serverId }) => `server:${String(serverId)}` }),
  newsOf(member, ['roleChanged']),
]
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
    list: { events: ['created', 'changed'], commands: ['create', ...settings], others },
    get: { events: ['changed'], followsRows: true, commands: settings },
    pins: { events: ['pinned'], commands: ['pin'] },
    listThreads: { events: ['threadChanged'], commands: ['createThread', 'updateThread'] },
  },
})
