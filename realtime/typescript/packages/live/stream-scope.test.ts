import { expect, test } from 'vitest'
import { streamScopeForTopic } from './stream-scope.ts'

const entity = (topic: string) => `/streams/entity/${encodeURIComponent(topic)}`

test.each([
  ['members:u1:reads', '/streams/user/u1'],
  ['accounts:u1', '/streams/user/u1'],
  ['billing:u1', '/streams/user/u1'],
  ['accounts:a b/c', '/streams/user/a%20b%2Fc'],
  ['servers:s1', '/streams/server/s1'],
  ['servers:s1:channels', '/streams/server/s1'],
  ['voice:server:s1', '/streams/server/s1'],
  ['places:server:s1:files', '/streams/server/s1'],
  ['scopes:server:s1:project-templates', '/streams/server/s1'],
  ['projects:p1', '/streams/project/p1'],
  ['projects:p1:cards', '/streams/project/p1'],
  ['places:p1:mirror', '/streams/project/p1'],
  ['places:p1/docs:files', '/streams/project/p1'],
  ['threads:t1', entity('threads:t1')],
  ['ops:global', entity('ops:global')],
  ['bots:b1', entity('bots:b1')],
  ['bots:b1:invites', entity('bots:b1:invites')],
  ['presence:channel:c1', entity('presence:channel:c1')],
  ['voice:dm:d1', entity('voice:dm:d1')],
  ['places:channel:c1:messages', entity('places:channel:c1:messages')],
  ['places:dm:d1:pins', entity('places:dm:d1:pins')],
  ['servers:s1:bans', entity('servers:s1:bans')],
  ['billing:server:s1', entity('billing:server:s1')],
])('%s is carried by %s', (topic, scope) => expect(streamScopeForTopic(topic)).toBe(scope))

test.each([
  'places:server:files',
  'places:dm:files',
  'places:channel:c1:botDecisions',
  'scopes:p1:capabilities',
  'projects:p1:threads:x',
  'projects:server',
  'places:/docs:files',
  'server:s1',
  'members:u1',
  'members::reads',
  'presence:',
  'xops:global',
  '',
])('%s has no stream', topic => expect(streamScopeForTopic(topic)).toBeUndefined())
