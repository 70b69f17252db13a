import { isRecord } from '#core/json-schema.ts'
import { Item } from '#modules/inbox/data.ts'
import { shownRecord } from '../records/topic-readers.ts'
import type { Store } from '../server/store.ts'
import { cardComments, cards } from './cards.ts'
import { messagesIn } from './messages.ts'
import { channels, seesChannel, threads } from './places.ts'
import { reports, seesReport } from './reports.ts'
import { projects } from './projects.ts'
import { seesScope, shownProject } from './scopes.ts'
import { shownInboxItem } from './shown-inbox.ts'
import { hearsRing, placeOfRoom } from './voice.ts'

type News = Readonly<Record<string, unknown>>
/** What a person gets to read of an event's payload; nothing for what they may not see now. */
type Show = (store: Store, userId: string, payload: News, about: string) => unknown

/**
 * Streams are read from their beginning by who comes later, and keep what was said once. So each topic shows how a thing
 * is now: without words that were taken away, and without places that the reader doesn't see.
 */
const RULES: readonly (readonly [topic: RegExp, show: Show])[] = [
  [/^places:((?:channel|dm):.+):messages$/, showMessage],
  [/^servers:(.+):channels$/, showChannel],
  [/^scopes:(server:.+):capabilities$/, showRight],
  [/^voice:(.+)$/, showVoice],
  [/^members:(.+):inbox$/, showInbox],
  [/^projects:(.+):cards$/, showCard],
  [/^projects:([^:]+)$/, showProject],
  [/^moderation:(reports)$/, showReport],
]

/** An item of a stream as a person may read it now, if they may. */
export function shownNews(store: Store, userId: string, item: unknown): unknown {
  if (!isRecord(item) || !isRecord(item.payload)) return item
  const payload = shownPayload(store, userId, item, item.payload)
  return payload === undefined ? undefined : { ...item, payload }
}

function shownPayload(store: Store, userId: string, { topic, event }: News, payload: News): unknown {
  for (const [form, show] of RULES) {
    const about = form.exec(String(topic))?.[1]
    if (about !== undefined) return show(store, userId, payload, about)
  }
  return shownRecord(store, topic, event, payload)
}

function showMessage(store: Store, _: string, payload: News, placeId: string) {
  if (!('text' in payload)) return payload
  const stored = messagesIn(store, placeId).get(String(payload.id))
  return stored?.removed ? undefined : stored?.message
}

function showChannel(store: Store, userId: string, payload: News, serverId: string) {
  const thread = 'parentId' in payload ? threads(store, serverId).get(String(payload.id)) : undefined
  const channel = channels(store, serverId).get(String(payload.parentId ?? payload.id))
  return channel && !seesChannel(store, userId, channel) ? undefined : (thread ?? channel ?? payload)
}

/** Tells who sees a private channel only to those who see it, and to the person who was put out. */
function showRight(store: Store, userId: string, payload: News) {
  const { object, subject } = payload
  const isClosed = typeof object === 'string' && object.startsWith('channel:') && !seesScope(store, userId, object)
  return isClosed && subject !== `user:${userId}` ? undefined : payload
}

function showVoice(store: Store, userId: string, payload: News, scopeId: string) {
  const { roomId } = isRecord(payload.participant) ? payload.participant : payload
  if (typeof roomId === 'string' && !seesScope(store, userId, placeOfRoom(scopeId, roomId))) return undefined
  const { ring } = payload
  const isHeard = !isRecord(ring) || hearsRing(store, userId, { by: String(ring.by) })
  return isHeard ? payload : { ...payload, ring: null }
}

function showInbox(store: Store, _: string, payload: News) {
  const { data: item } = Item.safeParse(payload)
  if (!item) return payload
  // That an item went is news also when its words were taken back.
  const isGone = item.state === 'cleared' && seesScope(store, item.userId, item.placeId)
  return shownInboxItem(store, item) ?? (isGone ? { ...item, title: '…' } : undefined)
}

function showProject(store: Store, _: string, payload: News, id: string) {
  const known = 'members' in payload ? projects(store).get(id) : undefined
  return known ? shownProject(store, known) : payload
}

function showReport(store: Store, userId: string, payload: News) {
  const report = reports(store).get(String(payload.id))
  return report && seesReport(store, userId, report) ? report : undefined
}

/** Comments are told on the same topic. */
function showCard(store: Store, _: string, payload: News, projectId: string) {
  const id = String(payload.id)
  if ('title' in payload) {
    const card = cards(store, projectId).get(id)
    return card && { ...card, ...('from' in payload && { from: payload.from }) }
  }
  return 'text' in payload ? cardComments(store, projectId).get(id) : payload
}
