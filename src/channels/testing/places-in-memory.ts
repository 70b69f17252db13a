import type { Channel, ChannelThread } from '#modules/channel/data.ts'
import { message } from '#modules/message/contract.ts'
import type { Message, Row } from '#modules/message/data.ts'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'

export type Input = Record<string, unknown>
type Said = Partial<Message> & { readonly by?: string }
type RecordRow = Extract<Row, { type: 'record' }>

type Publish = (topic: string, event: string, payload: unknown) => void

/** The id of the signed-in person. A test says so too: it mocks `currentProfileId` of `#src/backend/backend.ts`. */
export const ME = 'me'

const MINUTE_MS = 60_000

/** Places with their messages, behind the commands and events of the real ones. Other modules answer emptily. */
export function placesInMemory(tell: Publish) {
  const places = new Map<string, Row[]>()
  const removed = new Map<string, Row>()
  const pins = new Map<string, string[]>()
  const threads: ChannelThread[] = []
  const channels: Channel[] = []
  /** Up to when the signed-in person has read each place. */
  const marks = new Map<string, string>()
  let messages = 0

  const rowsOf = (placeId: string) => {
    const rows = places.get(placeId) ?? []
    places.set(placeId, rows)
    return rows
  }
  const refuse = (code: string, status: number) => {
    throw new RpcError(code, code, status)
  }
  const find = ({ id, placeId }: Input) => {
    for (const [place, rows] of places) {
      if (placeId !== undefined && place !== placeId) continue
      const index = rows.findIndex(row => row.type === 'message' && row.message.id === id)
      const row = rows[index]
      if (row?.type === 'message') return { rows, index, row }
    }
    return refuse('NOT_FOUND', 404)
  }
  const publish = (event: keyof typeof message.events, placeId: string, payload: unknown) =>
    tell(`places:${placeId}:messages`, event, payload)
  const change = (wanted: Input, event: 'edited' | 'reacted', edit: (said: Message) => Partial<Message>) => {
    const { rows, index, row } = find(wanted)
    const changed = { ...row.message, ...edit(row.message) }
    rows[index] = { type: 'message', message: changed }
    publish(event, changed.placeId, changed)
    return changed
  }
  const react = (wanted: Input, emoji: string, by: string) =>
    change(wanted, 'reacted', ({ reactions }) => ({ reactions: toggleReaction(reactions, emoji, by) }))
  const messagesIn = (placeId: string) => rowsOf(placeId).flatMap(row => (row.type === 'message' ? [row.message] : []))
  const unreadIn = (placeId: string) =>
    messagesIn(placeId).filter(
      ({ author, at, data }) => author.id !== ME && at > (marks.get(placeId) ?? '') && data?.status !== 'streaming',
    )
  const tellMark = (placeId: string, event: 'read' | 'unread', readThrough = marks.get(placeId) ?? '') => {
    marks.set(placeId, readThrough)
    const mark = { userId: ME, placeId, readThrough }
    tell(`members:${ME}:reads`, event, mark)
    return mark
  }

  /** Says something in a place, as anybody and at any time, and tells who follows it. */
  const say = (placeId: string, text: string, { by = 'ana', ...own }: Said = {}): Message => {
    messages++
    const said: Message = {
      id: `m${messages}`,
      placeId: toPlaceId(placeId),
      author: { kind: 'person', id: by },
      authorName: by,
      kind: 'text',
      text,
      at: new Date().toISOString(),
      attachments: [],
      reactions: [],
      ...own,
    }
    const rows = rowsOf(placeId)
    rows.push({ type: 'message', message: said })
    publish('sent', placeId, said)
    if (by !== ME) tellMark(placeId, 'unread')
    return said
  }

  const answers: Record<string, (input: Input) => unknown> = {
    'message.list': ({ placeId, before, limit = 30 }) => {
      const rows = places.get(String(placeId)) ?? refuse('NOT_FOUND', 404)
      const end = before === undefined ? rows.length : Number(before)
      const start = Math.max(0, end - Number(limit))
      return { items: rows.slice(start, end), ...(start > 0 && { next: String(start) }) }
    },
    'message.get': wanted => find(wanted).row.message,
    'message.send': ({ placeId, text, requestId, clientKey = requestId, replyTo, attachments = [], gif, poll }) => {
      const sent = rowsOf(String(placeId)).find(row => row.type === 'message' && row.message.clientKey === clientKey)
      if (clientKey !== undefined && sent?.type === 'message') return sent.message
      const own = { clientKey, replyTo, attachments, gif, poll } as Partial<Message>
      return say(String(placeId), String(text), { by: ME, ...own })
    },
    'message.edit': ({ text, ...wanted }) =>
      change(wanted, 'edited', () => ({ text: String(text), editedAt: new Date().toISOString() })),
    'message.setEmbeds': ({ embeds, suppress, ...wanted }) =>
      change(wanted, 'edited', () => ({ embeds, embedsOff: suppress }) as Partial<Message>),
    'message.react': ({ emoji, ...wanted }) => react(wanted, String(emoji), ME),
    'message.remove': wanted => {
      const { rows, index, row } = find(wanted)
      rows.splice(index, 1)
      removed.set(row.message.id, row)
      const { id, placeId } = row.message
      publish('removed', placeId, { id, placeId })
      return { removed: true, restoreUntil: new Date(Date.now() + MINUTE_MS).toISOString() }
    },
    'message.restore': ({ id }) => {
      const row = removed.get(String(id))
      if (row?.type !== 'message') return refuse('NOT_FOUND', 404)
      const rows = rowsOf(row.message.placeId)
      const index = rows.findIndex(other => timeOf(other) > row.message.at)
      rows.splice(index === -1 ? rows.length : index, 0, row)
      publish('restored', row.message.placeId, row.message)
      return row.message
    },
    'channel.pins': ({ placeId }) => ({
      items: (pins.get(String(placeId)) ?? []).map(messageId => ({ placeId, messageId, by: 'ana' })),
    }),
    'channel.pin': ({ placeId, messageId, pinned }) => {
      const place = String(placeId)
      const others = (pins.get(place) ?? []).filter(id => id !== messageId)
      pins.set(place, pinned ? [...others, String(messageId)] : others)
      tell(`places:${place}:pins`, 'pinned', { placeId, messageId, pinned })
      return { pinned }
    },
    'channel.list': ({ serverId }) => ({ items: channels.filter(known => known.serverId === serverId) }),
    'channel.get': ({ id }) => channels.find(known => known.id === id) ?? refuse('NOT_FOUND', 404),
    'channel.listThreads': ({ parentId }) => ({ items: threads.filter(thread => thread.parentId === parentId) }),
    'readState.mine': () => ({
      items: [...places.keys()].flatMap(placeId => {
        const unread = unreadIn(placeId)
        const latestAt = unread.at(-1)?.at
        return latestAt ? [{ placeId, unread: unread.length, mentions: 0, latestAt, level: 'all' as const }] : []
      }),
    }),
    'readState.notices': () => ({ items: [] }),
    'readState.markRead': ({ placeId, through = new Date().toISOString() }) =>
      tellMark(String(placeId), 'read', String(through)),
    'readState.markUnread': ({ placeId, messageId }) => {
      const { at } = find({ id: messageId, placeId }).row.message
      return tellMark(String(placeId), 'unread', new Date(Date.parse(at) - 1).toISOString())
    },
    'presence.snapshot': ({ scopeId }) => ({ scopeId, online: [], typing: [], cursors: [], anchors: [] }),
    'presence.type': ({ scopeId, name }) => ({ scopeId, userId: ME, name, expiresAt: new Date().toISOString() }),
    'voice.roster': ({ scopeId }) => ({ scopeId, rooms: {} }),
    'account.get': ({ id }) => sampleAccount(String(id)),
    'account.lookupMany': ({ ids }) => (ids as string[]).map(id => sampleAccount(id)),
    'capability.check': question => ({ ...question, allowed: true }),
    'project.list': () => [],
    'botChat.listForPlace': () => [],
    ...Object.fromEntries(
      ['bot.list', 'bot.listInPlace', 'ask.listForPlace', 'server.mine', 'directChat.mine'].map(name => [
        name,
        () => ({ items: [] }),
      ]),
    ),
  }

  return {
    answers,
    say,
    /** Lets a place exist with this many older messages, a minute apart. */
    fill(placeId: string, count: number, own: (index: number) => Said & { readonly text?: string } = () => ({})) {
      const start = Date.now() - (count + 1) * MINUTE_MS
      rowsOf(placeId)
      for (let index = 0; index < count; index++) {
        const at = new Date(start + index * MINUTE_MS).toISOString()
        const { text = `Message ${index + 1}`, ...said } = own(index)
        say(placeId, text, { at, ...said })
      }
      marks.set(placeId, new Date().toISOString())
    },
    /** Puts another module's record among the messages. */
    addRecord: (placeId: string, row: Omit<RecordRow, 'type'>) => void rowsOf(placeId).push({ type: 'record', ...row }),
    messages: messagesIn,
    /** What somebody else does. */
    react: (id: string, emoji: string, by: string) => void react({ id }, emoji, by),
    edit: (id: string, fields: Partial<Message>) => void change({ id }, 'edited', () => fields),
    /** Tells the person's windows that there is something new. */
    tellNews: (placeId: string) => void tellMark(placeId, 'unread'),
    channels,
    threads,
    /** How many unread messages the signed-in person has there. */
    unreadIn: (placeId: string) => unreadIn(placeId).length,
  }
}

const timeOf = (row: Row) => (row.type === 'message' ? row.message.at : row.at)

function toggleReaction(reactions: Message['reactions'], emoji: string, by: string): Message['reactions'] {
  const known = reactions.find(reaction => reaction.emoji === emoji)
  if (!known) return [...reactions, { emoji, users: [by] }]
  const users = known.users.includes(by) ? known.users.filter(id => id !== by) : [...known.users, by]
  return reactions.flatMap(reaction => (reaction !== known ? [reaction] : users.length > 0 ? [{ emoji, users }] : []))
}
