import type { WebSocket } from 'ws'
import { z } from '#core/zod.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { bots } from '../places/places.ts'
import { canReach } from '../places/reach.ts'
import { seesScope } from '../places/scopes.ts'
import { walks as botWalks } from '../places/walks.ts'
import { admit, FORBIDDEN, hear, tell, type Entrance } from '../server/sockets.ts'
import type { Store } from '../server/store.ts'

const Place = z.discriminatedUnion('kind', [
  z.looseObject({ kind: z.literal('private') }),
  z.looseObject({ kind: z.literal('server'), serverId: z.string() }),
  z.looseObject({ kind: z.literal('channel'), channelId: z.string() }),
  z.looseObject({ kind: z.literal('dm'), dmId: z.string() }),
])
type Place = z.output<typeof Place>

const step = z.string().optional()
const FromLeader = z.discriminatedUnion('type', [
  z.looseObject({ type: z.literal('follow.snapshot'), place: Place, step }),
  z.looseObject({ type: z.enum(['follow.layout', 'follow.ui', 'follow.scroll']) }),
  z.looseObject({ type: z.literal('follow.cursor'), name: z.string().optional() }),
  z.object({ type: z.literal('follow.claim'), botName: z.string().optional(), step }),
  z.object({ type: z.literal('follow.kick'), followerId: z.string().optional() }),
  z.object({ type: z.literal('follow.release') }),
])
const FromFollower = z.object({ type: z.literal('follow.resync') })

const STOPPED = 4000
const NOT_SIGNED_IN = 4001

type Person = { readonly id: string; readonly name: string }
type Walk = {
  /** All windows of the leader. What the last one does that had the focus is shown. */
  readonly leaders: Set<WebSocket>
  shown?: WebSocket | undefined
  /** Where that one is. */
  place: Place
  readonly followers: Map<WebSocket, Person>
  leaderName?: string | undefined
  step?: string | undefined
}

/**
 * `/follow/user:<id>` and `/follow/bot:<id>`: what a leader's page shows reaches those who follow, while it is in a
 * place that they see, too.
 */
export function followRelay(store: Store) {
  const walks = new Map<string, Walk>()
  const nameOf = (id: string) => {
    const account = accounts(store).get(id)
    return account ? shownName(account) : ''
  }

  return (socket: WebSocket, { room: target, query, userId }: Entrance) => {
    const [kind, id = ''] = target.split(/:(.*)/s)
    if (!userId) return socket.close(NOT_SIGNED_IN)
    const leads = kind === 'user' ? id === userId : query.get('role') === 'leader'
    // A bot's walk is led on the screen of somebody who reaches it, as those do who follow it.
    const leader = kind === 'bot' ? bots(store).get(id)?.id : id
    const may = () => leader !== undefined && canReach(store, userId, leader)
    // A walk that ends meanwhile is released by its page.
    if (kind === 'bot' && leads && !isLed(store, userId, id)) return socket.close(FORBIDDEN)
    if (!leader || !admit(store, socket, [userId, leader], may)) return

    const walk: Walk = walks.get(target) ?? {
      leaders: new Set(),
      place: { kind: 'private' },
      followers: new Map(),
    }
    walks.set(target, walk)
    if (leads) lead(store, socket, walk, { id, isBot: kind === 'bot', name: query.get('botName') ?? nameOf(id) })
    else follow(store, socket, walk, { id: userId, name: nameOf(userId) })
    socket.on('close', () => {
      if (walk.leaders.size === 0 && walk.followers.size === 0) walks.delete(target)
    })
  }
}

/** Whether a bot leads somebody around their own screen now. */
const isLed = (store: Store, userId: string, leaderId: string): boolean =>
  [...botWalks.rows(store).values()].some(
    ({ botId, personId, state }) => botId === leaderId && personId === userId && state === 'live',
  )

type Leader = { readonly id: string; readonly isBot: boolean; readonly name: string }

function lead(store: Store, socket: WebSocket, walk: Walk, { id, isBot, name }: Leader) {
  walk.leaders.add(socket)
  walk.shown ??= socket
  walk.leaderName = name
  tellStatus(store, walk)
  tellFollowers(walk, [socket])

  hear(socket, FromLeader, said => {
    if (said.type === 'follow.claim') {
      const isNews = walk.shown !== socket
      if (isNews) show(walk, socket)
      walk.step = said.step ?? walk.step
      if (isNews && walk.followers.size > 0) tell(socket, { type: 'follow.requestSnapshot' })
      return
    }
    if (said.type === 'follow.kick') {
      for (const [follower, person] of walk.followers) {
        if (!said.followerId || person.id === said.followerId) follower.close(STOPPED)
      }
      return
    }
    if (walk.shown !== socket) return
    if (said.type === 'follow.release') return tellAll(walk, { type: 'follow.ended', reason: 'walk_ended' })
    const sees = (person: Person) => seesPlace(store, person.id, walk.place)
    if (said.type === 'follow.snapshot') {
      walk.step = said.step
      walk.place = said.place
      for (const [follower, person] of walk.followers) {
        // An empty snapshot would close all that the followers have open.
        tell(follower, { ...(sees(person) ? said : { type: 'follow.private' }), leaderName: name })
      }
      return
    }
    const news = said.type === 'follow.cursor' ? { name, ...said, id: isBot ? `bot:${id}` : id } : said
    for (const [follower, person] of walk.followers) if (sees(person)) tell(follower, news)
  })

  socket.on('close', () => {
    walk.leaders.delete(socket)
    if (walk.shown !== socket) return
    show(walk, [...walk.leaders][0])
    if (walk.shown && walk.followers.size > 0) tell(walk.shown, { type: 'follow.requestSnapshot' })
    else tellStatus(store, walk)
  })
}

/** Nothing of a window reaches anybody until it has told where it is. */
function show(walk: Walk, leader: WebSocket | undefined) {
  walk.shown = leader
  walk.place = { kind: 'private' }
}

function seesPlace(store: Store, userId: string, place: Place): boolean {
  if (place.kind === 'server') return seesScope(store, userId, `server:${place.serverId}`)
  if (place.kind === 'channel') return seesScope(store, userId, `channel:${place.channelId}`)
  return place.kind === 'dm' && seesScope(store, userId, `dm:${place.dmId}`)
}

function follow(store: Store, socket: WebSocket, walk: Walk, person: Person) {
  walk.followers.set(socket, person)
  tell(socket, statusOf(store, walk, person))
  tellFollowers(walk, walk.leaders)
  const ask = () => walk.shown && tell(walk.shown, { type: 'follow.requestSnapshot' })
  ask()
  hear(socket, FromFollower, ask)
  socket.on('close', () => {
    walk.followers.delete(socket)
    tellFollowers(walk, walk.leaders)
  })
}

const statusOf = (store: Store, { shown, place, leaderName, step: label }: Walk, { id }: Person) => ({
  type: 'follow.status',
  live: shown !== undefined,
  leaderName,
  // It says what is being done there.
  step: seesPlace(store, id, place) ? label : undefined,
})

function tellStatus(store: Store, walk: Walk) {
  for (const [follower, person] of walk.followers) tell(follower, statusOf(store, walk, person))
}

function tellAll({ followers }: Walk, message: object) {
  for (const follower of followers.keys()) tell(follower, message)
}

/** A person who follows in two windows is one follower. */
function tellFollowers({ followers }: Walk, leaders: Iterable<WebSocket>) {
  const people = new Map([...followers.values()].map(person => [person.id, person]))
  for (const leader of leaders) tell(leader, { type: 'follow.followers', followers: [...people.values()] })
}
