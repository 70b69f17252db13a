import { account } from '#modules/account/contract.ts'
import type { Channel } from '#modules/channel/data.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { accounts, operators } from '../people/accounts.ts'
import { channels, seesChannel, serversOf } from '../places/places.ts'
import type { Call } from '../server/commands.ts'
import { json, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { offsetOf } from '../server/streams.ts'

/** So many of the channels that were last written in bring their newest messages along. */
const RECENT_CHANNELS = 10

/**
 * What a fresh page shows first: the answers that it would ask for, and the stream offsets from which it can go on.
 * All are read in one step, so that they fit together.
 */
export const bootstrapRoutes = (store: Store, call: Call, person: (ask: Ask) => string): Routes => ({
  'GET /api/bootstrap'(ask) {
    const userId = person(ask)
    const recent = recentChannels(store, userId)
    const streams = [
      `/streams/user/${encodeURIComponent(userId)}`,
      ...serversOf(store, userId).map(({ id }) => `/streams/server/${encodeURIComponent(id)}`),
      ...recent.map(({ id }) => `/streams/entity/${encodeURIComponent(`places:channel:${id}:messages`)}`),
    ]
    return json({
      authId: accounts(store).get(userId)?.authId,
      isOperator: operators(store).get(userId) ?? false,
      profile: ifSound(() => call(userId, account, 'get', { id: userId })),
      prefs: ifSound(() => call(userId, account, 'getNotifyPrefs', { id: userId })),
      servers: ifSound(() => call(userId, server, 'mine', { limit: 100 }).items),
      dms: ifSound(() => call(userId, directChat, 'mine', { limit: 100 }).items),
      unread: ifSound(() => call(userId, readState, 'mine', { limit: 100 }).items),
      notices: ifSound(() => call(userId, readState, 'notices', {}).items),
      recentMessages: Object.fromEntries(
        recent.map(({ id }) => [
          id,
          ifSound(() => call(userId, message, 'list', { placeId: `channel:${id}`, limit: 50 }).items),
        ]),
      ),
      offsets: Object.fromEntries(streams.map(path => [path, offsetOf(store, path)])),
    })
  },
})

/** Every part can be left out, so one stored row that doesn't fit its contract costs only its own part. */
function ifSound<Value>(read: () => Value): Value | undefined {
  try {
    return read()
  } catch (error) {
    console.error(`/api/bootstrap leaves a part out: ${String(error)}`)
    return undefined
  }
}

function recentChannels(store: Store, userId: string): Channel[] {
  const all = serversOf(store, userId).flatMap(({ id }) => [...channels(store, id).values()])
  const spoken = all.filter(channel => !channel.archived && channel.lastAt && seesChannel(store, userId, channel))
  return spoken.sort((a, b) => ((a.lastAt ?? '') < (b.lastAt ?? '') ? 1 : -1)).slice(0, RECENT_CHANNELS)
}
