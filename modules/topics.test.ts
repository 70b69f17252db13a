import { expect, test } from 'vitest'
import { topicsOf } from '#core/topics.ts'
// oxlint-disable-next-line no-restricted-imports -- only the test brings topics and streams together
import { streamScopeForTopic } from '#live/stream-scope.ts'
import { allContracts } from './testing/all-contracts.ts'

/** Rows of a place come with its server or its project; a channel's and a direct chat's are read when they are shown. */
const IN_PLACES = { 'server:s-1': 'server/s-1', 'p-1': 'project/p-1', 'channel:c-1': 'none', 'dm:d-1': 'none' }

/** Every topic with what may fill it, and the stream that then carries it: a shared one, one of its own, or none. */
const TOPICS: Record<string, Record<string, string>> = {
  'accounts:{id}': { 'a-1': 'user/a-1' },
  'accounts:{userId}': { 'a-1': 'user/a-1' },
  'members:{makerId}:bots': { 'a-1': 'user/a-1' },
  'members:{memberId}:directChats': { 'a-1': 'user/a-1' },
  'members:{memberId}:projects': { 'a-1': 'user/a-1' },
  'members:{memberId}:servers': { 'a-1': 'user/a-1' },
  'members:{ownerId}:computers': { 'a-1': 'user/a-1' },
  'members:{userId}:inbox': { 'a-1': 'user/a-1' },
  'members:{userId}:reads': { 'a-1': 'user/a-1' },

  'servers:{id}': { 's-1': 'server/s-1' },
  'servers:{serverId}': { 's-1': 'server/s-1' },
  'servers:{serverId}:channels': { 's-1': 'server/s-1' },
  'servers:{serverId}:members': { 's-1': 'server/s-1' },
  'servers:{serverId}:audit': { 's-1': 'own' },
  'servers:{serverId}:bans': { 's-1': 'own' },
  'servers:{serverId}:invites': { 's-1': 'own' },

  'projects:{id}': { 'p-1': 'project/p-1' },
  'projects:{projectId}:cards': { 'p-1': 'project/p-1' },

  'scopes:{scopeId}:capabilities': { 'server:s-1': 'server/s-1', 'p-1': 'none', 'channel:c-1': 'none' },
  'scopes:{scopeId}:project-templates': { 'server:s-1': 'server/s-1', 'p-1': 'none' },
  'places:{placeId}:botDecisions': IN_PLACES,
  'places:{placeId}:changes': IN_PLACES,
  'places:{placeId}:files': IN_PLACES,
  'places:{placeId}:health': IN_PLACES,
  'places:{placeId}:infrastructure': IN_PLACES,
  'places:{placeId}:memory': IN_PLACES,

  'places:{placeId}:asks': { 'server:s-1': 'server/s-1', 'p-1': 'project/p-1', 'channel:c-1': 'none' },
  'places:{secondPlaceId}:asks': { 'p-1/thread/t-1': 'project/p-1' },
  'places:{fromPlace}:backgroundMessages': { 'p-1': 'project/p-1' },
  'places:{toPlace}:backgroundMessages': { 'p-1/thread/t-1': 'project/p-1' },
  'connectors:{id}': { 'connector-1': 'own' },
  'botChats:{id}': { 'chat-1': 'own' },
  'places:{readFrom}:botChats': { 'channel:c-1': 'none', 'server:s-1': 'none' },
  'voice:{scopeId}': { 'server:s-1': 'server/s-1', 'dm:d-1': 'own' },
  'members:{personId}:screens': { 'a-1': 'user/a-1' },
  'members:{userId}:usage': { 'a-1': 'user/a-1' },
  'projects:{projectId}:usage': { 'p-1': 'project/p-1' },
  'places:{placeId}:scratchpad': { 'p-1': 'project/p-1' },
  'places:{placeId}:models': { 'p-1/thread/t-1': 'project/p-1', 'server:s-1': 'server/s-1' },
  'places:{placeId}:usage': { 'p-1/thread/t-1': 'project/p-1', 'server:s-1': 'server/s-1' },
  'asks:{id}': { 'ask-1': 'own' },
  'backgroundMessages:{id}': { 'm-1': 'own' },

  'places:{placeId}:bindings': IN_PLACES,
  'places:{placeId}:environments': IN_PLACES,
  'places:{placeId}:triggers': IN_PLACES,
  'places:{placeId}:pullRequests': IN_PLACES,
  'places:{placeId}:mirror': { 'server:s-1': 'none', 'p-1': 'project/p-1' },
  'projects:{projectId}:threads': { 'p-1': 'project/p-1' },
  'projects:{projectId}:outputs': { 'p-1': 'project/p-1' },
  'members:{createdBy}:instructions': { 'a-1': 'user/a-1' },
  'threads:{id}': { 'th-1': 'own' },
  'threads:{threadId}:pullRequest': { 'th-1': 'none' },
  'triggers:{id}': { 'trigger-1': 'own' },
  'triggers:{triggerId}': { 'trigger-1': 'own' },
  'pull-requests:{id}': { 'pr-1': 'own' },
  'reviews:{pullRequestId}': { 'pr-1': 'own' },
  'instructions:{id}': { 'i-1': 'own' },
  'things:{kind}:{thingId}:bindings': { repository: 'none' },

  'places:{placeId}:messages': { 'channel:c-1': 'own', 'dm:d-1': 'own' },
  'places:{placeId}:pins': { 'channel:c-1': 'own', 'dm:d-1': 'own' },
  'direct-chats:{id}': { 'd-1': 'own' },
  'presence:{scopeId}': { 'channel:c-1': 'own', 'server:s-1': 'own', 'board:p-1': 'own' },
  'bots:{botId}:templates': { 'bot-1': 'own' },
  'bots:{code}:invites': { 'scout-7Qx2': 'own' },
  // A shared wallet of a project or a bot isn't followed.
  'billing:{payer}': { 'a-1': 'user/a-1', 'server:s-1': 'own', 'project:p-1': 'none' },
  'billing:{person}': { 'a-1': 'user/a-1' },
  'billing:{walletId}': { 'server:s-1': 'own', 'project:p-1': 'none' },
  'changes:{id}': { 'ch-1': 'own' },
  'ops:global': { '': 'own' },
  'moderation:reports': { '': 'own' },
  'moderation:bans': { '': 'own' },
  'moderation:operator': { '': 'own' },
}

test('every topic of every contract is in the table', () => {
  const topics = allContracts.flatMap(({ events }) => Object.values(events).flatMap(topicsOf))
  expect([...new Set(topics)].sort()).toEqual(Object.keys(TOPICS).sort())
})

const filled = Object.entries(TOPICS).flatMap(([template, streams]) =>
  Object.entries(streams).map(([value, stream]) => [template.replace(/\{\w+\}/, value), stream] as const),
)

test.each(filled)('%s is carried by the stream: %s', (topic, stream) => {
  const path = stream === 'own' ? `entity/${encodeURIComponent(topic)}` : stream
  expect(streamScopeForTopic(topic)).toBe(stream === 'none' ? undefined : `/streams/${path}`)
})
