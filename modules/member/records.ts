import { recordsSpec } from '#core/records-spec.ts'
import { member } from './contract.ts'

/** Members, invites and bans live only in views. */
export const memberRecords = recordsSpec(member, {
  records: {},
  commands: {
    join: {},
    acceptInvite: {},
    leave: {},
    remove: {},
    setRole: {},
    timeout: {},
    pauseJoins: {},
    makeInvite: {},
    revokeInvite: {},
    ban: {},
    lift: {},
  },
  views: {
    list: {
      pages: 'next',
      events: ['joined', 'left', 'removed', 'roleChanged', 'timedOut'],
      commands: ['join', 'acceptInvite', 'leave', 'remove', 'setRole', 'timeout', 'ban'],
    },
    invites: {
      events: ['inviteMade', 'inviteRevoked', 'joinsPaused'],
      commands: ['makeInvite', 'revokeInvite', 'pauseJoins'],
    },
    bans: { pages: 'next', events: ['banned', 'lifted'], commands: ['ban', 'lift'] },
  },
})
