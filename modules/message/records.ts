import { recordsSpec } from '#core/records-spec.ts'
import { message } from './contract.ts'

const changes = ['edit', 'remove', 'restore', 'react', 'vote', 'closePoll', 'setEmbeds', 'unfurl'] as const

/** The message list keeps its own rows. */
export const messageRecords = recordsSpec(message, {
  records: {},
  commands: {
    send: {},
    edit: {},
    remove: {},
    restore: {},
    react: {},
    vote: {},
    closePoll: {},
    setEmbeds: {},
    unfurl: {},
  },
  views: {
    list: { events: ['sent', 'edited', 'removed', 'restored', 'reacted'], commands: ['send', ...changes] },
    get: { events: ['edited', 'removed', 'restored', 'reacted'], followsRows: true, commands: changes },
  },
})
