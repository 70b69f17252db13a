import { isRecord } from '#core/json-schema.ts'
import { viewId } from '#core/stable-json.ts'
import type { z } from '#core/zod.ts'
import { Account, NotifyPrefsSummary } from '#modules/account/data.ts'
import { DirectChat } from '#modules/direct-chat/data.ts'
import { Entry, Notice } from '#modules/read-state/data.ts'
import { Server } from '#modules/server/data.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { toMessageRow, UNKNOWN_CURSOR } from './recent-message.ts'

type Store = Pick<LiveRecordsStore, 'saveRecords' | 'setViews' | 'setOffsets'>
type View = { readonly id: string; readonly data: unknown }
type StoredItem = { readonly id: string; readonly updatedAt: string }

/** How much a `mine` read answers when it names no limit. */
const DEFAULT_PAGE = 20
/** How many messages a channel begins with. */
const MESSAGE_PAGE = 50

/**
 * Fills the store with what the backend says of a signed-in person, so that screens show it before their own reads
 * are answered. What doesn't fit the contracts is left out. The store is a cache: its failures are only logged.
 */
export async function hydrateFromBootstrap(
  store: Store,
  answer: Readonly<Record<string, unknown>>,
  askedAt?: number,
): Promise<void> {
  const profile = Account.safeParse(answer.profile).data
  const servers = usable(answer.servers, valid(Server))
  const chats = usable(answer.dms, valid(DirectChat))
  const views = [
    ...accountViews(profile, answer),
    ...mineViews('server', servers, [100, 50, undefined]),
    ...(servers ?? []).map(server => view('server', 'get', { id: server.id }, server)),
    ...mineViews('directChat', chats, [100, undefined]),
    ...mineViews('readState', usable(answer.unread, valid(Entry)), [100]),
    ...noticeViews(answer.notices),
    ...messageViews(answer.recentMessages),
  ]
  const offsets = reachedOffsets(answer.offsets)

  const writes = [
    ...saveItems(store, 'account.Account', profile ? [profile] : []),
    ...saveItems(store, 'server.Server', servers),
    ...saveItems(store, 'directChat.DirectChat', chats),
    ...(views.length > 0 ? [store.setViews(views, { notifyLocal: true, askedAt })] : []),
    ...(offsets.length > 0 ? [store.setOffsets(Object.fromEntries(offsets))] : []),
  ]
  for (const write of await Promise.allSettled(writes)) {
    if (write.status === 'rejected') console.error('live: the store didn’t take what the backend sent', write.reason)
  }
}

export const saveAccountView = (store: Store, account: unknown): Promise<void> =>
  hydrateFromBootstrap(store, { profile: account })

const view = (module: string, command: string, input: object, data: unknown): View => ({
  id: viewId(module, command, input),
  data,
})

function accountViews(account: Account | undefined, { profile, prefs }: Readonly<Record<string, unknown>>): View[] {
  const id = account?.id ?? (isRecord(profile) ? profile.id : undefined)
  const summary = NotifyPrefsSummary.safeParse(prefs).data
  return [
    ...(account ? [view('account', 'get', { id }, account)] : []),
    ...(summary && isFilledText(id) ? [view('account', 'getNotifyPrefs', { id }, summary)] : []),
  ]
}

/** The first page of a person's list for each limit that screens ask with. */
const mineViews = (module: string, items: readonly unknown[] | undefined, limits: readonly (number | undefined)[]) =>
  items ? limits.map(limit => view(module, 'mine', { limit }, { items: items.slice(0, limit ?? DEFAULT_PAGE) })) : []

function noticeViews(list: unknown): View[] {
  const items = usable(list, valid(Notice))
  return items ? [view('readState', 'notices', {}, { items })] : []
}

function messageViews(byChannel: unknown): View[] {
  if (!isRecord(byChannel)) return []
  return Object.entries(byChannel).flatMap(([channelId, list]) => {
    const items = channelId ? usable(list, element => toMessageRow(channelId, element)) : undefined
    if (!items) return []
    const isFull = Array.isArray(list) && list.length >= MESSAGE_PAGE
    const page = { items, ...(isFull && { next: UNKNOWN_CURSOR }) }
    return [view('message', 'list', { placeId: `channel:${channelId}`, limit: MESSAGE_PAGE }, page)]
  })
}

/** "-1" stands for the beginning of a stream. */
const reachedOffsets = (offsets: unknown) =>
  Object.entries(isRecord(offsets) ? offsets : {}).filter(
    (entry): entry is [string, string] => entry[0] !== '' && isFilledText(entry[1]) && entry[1] !== '-1',
  )

const isFilledText = (value: unknown): value is string => typeof value === 'string' && value !== ''

function saveItems(store: Store, collection: string, items: readonly StoredItem[] = []): Promise<void>[] {
  if (items.length === 0) return []
  const rows = items.map(row => ({ key: row.id, version: row.updatedAt, row }))
  return [store.saveRecords(collection, rows)]
}

const valid =
  <Schema extends z.ZodType>(schema: Schema) =>
  (element: unknown): z.output<Schema> | undefined =>
    schema.safeParse(element).data

/** The elements that can be read. A list of which none can counts as missing, so that the store keeps what it has. */
function usable<Item>(list: unknown, read: (element: unknown) => Item | undefined): Item[] | undefined {
  if (!Array.isArray(list)) return undefined
  const items = list.map(read).filter(item => item !== undefined)
  return list.length === 0 || items.length > 0 ? items : undefined
}
