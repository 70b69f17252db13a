import { expect, test } from 'vitest'
import { allContracts } from './testing/all-contracts.ts'

/**
 * All that an agent may change for a person without asking them. A new command belongs here only if it is easily taken
 * back, lets nobody in, says nothing to others in the person's name, and neither spends nor starts work.
 */
const UNASKED = {
  account: 'setNotifyPref',
  binding: 'promote',
  bot: 'update',
  card: 'create rename update propose addThread removeThread claim setOwner setTags setPriority setDueDate setParent addBlocker removeBlocker attach detach place begin block finish reopen merged',
  change: 'triage writeGuide claimIncident verify',
  channel: 'create rename setTopic move pin markRead createThread updateThread',
  connector: 'refresh startSignIn',
  directChat: 'open rename setMark recordActivity',
  environment: 'create recordMachineUse',
  file: 'begin complete',
  health: 'recordPulse reportError updateIncident',
  inbox: 'clear',
  infrastructure: 'save saveView',
  memory: 'write',
  message: 'restore setEmbeds unfurl',
  mirror: 'pause working',
  model: 'setStep clearStep',
  moderation: 'logOperatorAction',
  output: 'attach update restore',
  presence: 'heartbeat goOffline type stopTyping moveCursor leaveCursor setAnchor clearAnchor',
  project: 'rename saveTemplate',
  pullRequest: 'bind refresh',
  readState: 'markRead markUnread recordMessage setPreferences setLevel',
  review: 'report',
  scratchpad: 'write drop clear',
  screen: 'lead read act suggest finish stop end',
  server:
    'create rename setMark setImage setDescription setRules withdrawOwnership createEmoji renameEmoji exportAuditLog',
  thread: 'rename ask markReady takeWork setAside finish fail',
  trigger: 'pause end',
  voice: 'leave updateMedia ackMove',
}

test('an agent asks before everything else that it sets off', () => {
  const unasked = allContracts.map(({ name, commands }) => {
    const changes = Object.entries(commands).filter(([, { effect }]) => effect !== 'read')
    return [name, changes.flatMap(([command, { consequence }]) => (consequence === null ? command : [])).join(' ')]
  })
  expect(Object.fromEntries(unasked.filter(([, commands]) => commands))).toEqual(UNASKED)
})
