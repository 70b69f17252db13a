import { expect, test } from 'vitest'
import { allContracts } from './testing/all-contracts.ts'

/**
 * All that an agent may do for a person without asking them. A new command belongs here unless it deletes, discards,
 * speaks to others in the person's name, pays, merges, lets somebody in, or changes rights or secrets.
 */
const UNASKED = {
  account: 'unblock setNotifyPref',
  binding: 'promote',
  bot: 'create update pause',
  botChat: 'start',
  card: 'create rename update propose agree addThread removeThread claim setOwner setTags setPriority setDueDate setParent addBlocker removeBlocker attach detach place begin block finish reopen merged importExternal',
  change: 'triage writeGuide claimIncident verify',
  channel: 'create rename setTopic move pin markRead createThread updateThread',
  connector: 'refresh',
  directChat: 'open rename setMark archive recordActivity',
  environment: 'create recordMachineUse',
  file: 'begin complete',
  health: 'recordPulse reportError updateIncident',
  inbox: 'clear',
  infrastructure: 'save saveView',
  memory: 'write',
  message: 'setEmbeds unfurl',
  mirror: 'sync pause resume bringIn working',
  model: 'setStep clearStep',
  moderation: 'logOperatorAction',
  ops: 'resolveError',
  output: 'attach update restore',
  presence: 'heartbeat goOffline type stopTyping moveCursor leaveCursor setAnchor clearAnchor',
  project: 'create rename saveTemplate',
  pullRequest: 'bind refresh askReview',
  readState: 'markRead markUnread recordMessage setPreferences setLevel',
  review: 'report',
  scratchpad: 'write drop clear',
  screen: 'lead read act suggest finish stop end',
  server:
    'create rename setMark setImage archive setDescription setRules withdrawOwnership createEmoji renameEmoji exportAuditLog',
  thread: 'start rename ask markReady restart takeWork setAside bringBack finish fail reopen',
  trigger: 'create change turnOn pause end fire',
  voice: 'leave updateMedia ackMove',
}

test('an agent asks before everything else that it sets off', () => {
  const unasked = allContracts.map(({ name, commands }) => {
    const changes = Object.entries(commands).filter(([, { effect }]) => effect !== 'read')
    return [name, changes.flatMap(([command, { consequence }]) => (consequence === null ? command : [])).join(' ')]
  })
  expect(Object.fromEntries(unasked.filter(([, commands]) => commands))).toEqual(UNASKED)
})
