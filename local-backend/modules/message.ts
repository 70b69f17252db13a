import { message } from '#modules/message/contract.ts'
import type { Message } from '#modules/message/data.ts'
import { linksIn } from '#src/lib/markdown/plain-text.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import { hearMessage } from '../actors/bot-answers.ts'
import { obeyCommand } from '../actors/bot-commands.ts'
import { accounts } from '../people/accounts.ts'
import { recordDeed } from '../places/audit.ts'
import { isEmojiOf } from '../places/emojis.ts'
import { changeMentions, dropMention, openMention } from '../places/inbox-mentions.ts'
import { reopenItem } from '../places/inbox.ts'
import { markOf, tellUnread } from '../places/marks.ts'
import { mentioned, messagePlaces, messagesIn, recount, say, type StoredMessage } from '../places/messages.ts'
import { bots, moderates, parentOf, type Place, placeAt, seenPlace } from '../places/places.ts'
import { checkSlowMode } from '../places/posting.ts'
import { endTyping } from '../places/presence.ts'
import { reports } from '../places/reports.ts'
import { maySpeak } from '../places/scopes.ts'
import { restoreTitle, retitleThread } from '../places/thread-titles.ts'
import { seesUpload } from '../places/uploads.ts'
import type { Change } from '../server/change.ts'
import { notAllowed } from '../server/endpoint.ts'
import { timeAfter } from '../server/fields.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import { makeCursor, readCursor } from '../server/paging.ts'
import type { Store } from '../server/store.ts'
import { placeFor } from './place-access.ts'

/** How long a message that was taken away can be brought back. */
const GRACE_MS = 60_000

/** The message that each sender's own key stands for, by `<person> <place> <key>`. */
const clientKeys = (store: Store) => store.table<string>('clientKeys')

const MAX_LINK_CARDS = 3

/** Nothing here asks other machines, so a card says no more than its address. */
const linkCard = (url: string) => {
  const { host, pathname } = new URL(url)
  return { url, site: host, title: (host + pathname).replace(/\/$/, '') }
}

/** The cards of the pages that a text leads to. Links to places of the service need none. */
const linkCards = (text: string) =>
  [...new Set(linksIn(text))]
    .filter(url => /^https?:/i.test(url) && URL.canParse(url) && !new URL(url).pathname.startsWith('/web/'))
    .slice(0, MAX_LINK_CARDS)
    .map(linkCard)

export const messageModule = defineHandlers(message, {
  send(input, context) {
    const { store, userId, now, refuse } = context
    const { placeId, text, attachments = [], gif, replyTo, clientKey, poll } = input
    const key = clientKey && `${userId} ${placeId} ${clientKey}`
    const sent = key && messagesIn(store, placeId).get(clientKeys(store).get(key) ?? '')
    const place = seenPlace(store, userId, placeId)
    if (sent && !sent.removed && place) return sent.message

    if (!place || !maySpeak(store, userId, placeId)) throw refuse('NOT_FOUND')
    if (!text.trim() && attachments.length === 0 && !gif && !poll) throw refuse('EMPTY')
    // Sending a file to oneself gives no access back to it.
    if (!attachments.every(({ key: file }) => seesUpload(store, userId, file))) throw notAllowed()
    checkSlowMode(store, userId, place, now)

    const isBot = accounts(store).get(userId)?.kind === 'bot'
    const made = isBot ? undefined : obeyCommand(context, placeId, text)
    if (made) {
      endTyping(context, placeId, userId)
      return made
    }
    const embeds = linkCards(text)
    // The speaker is the caller, whatever the input says.
    const said = say(context, place, userId, {
      kind: isBot ? 'bot' : 'text',
      text,
      ...(embeds.length > 0 && { embeds }),
      attachments,
      ...(gif && { gif }),
      ...(replyTo && { replyTo }),
      ...(clientKey && { clientKey }),
      ...(poll && { poll: { multi: poll.multi, answers: poll.answers.map(answer => ({ text: answer, users: [] })) } }),
    })
    if (key) clientKeys(store).put(key, said.id)
    endTyping(context, placeId, userId)
    hearMessage(context, place, said)
    return said
  },

  edit({ text, ...wanted }, context) {
    const { store, userId, now, refuse, emit } = context
    const { place, stored } = find(context, wanted)
    if (stored.message.author.id !== userId) throw refuse('NOT_YOURS')
    const { attachments, gif, poll, embedsOff } = stored.message
    if (!text.trim() && attachments.length === 0 && !gif && !poll) throw refuse('EMPTY')
    const edited = { ...stored.message, text, editedAt: now, ...(!embedsOff && { embeds: linkCards(text) }) }
    const wasToAll = mentionsName('here', stored.message.text)
    const mentions = mentioned(context, place, text, wasToAll ? stored.mentions : undefined)
    messagesIn(store, place.id).put(edited.id, { ...stored, message: edited, mentions })
    changeMentions(context, stored.mentions, mentions, edited)
    for (const reader of mentions) {
      const isNews = reader !== userId && markOf(store, reader, place).readThrough < edited.at
      if (!isNews || stored.mentions.includes(reader)) continue
      openMention(context, reader, edited, parentOf(place))
      reopenItem(context, reader, `message:${edited.id}`) // an earlier edit may have taken their name out
    }
    tellUnread(context, place, edited)
    retitleThread(context, place, stored.message, text)
    emit('edited', edited)
    return edited
  },

  remove(wanted, context) {
    const { store, userId, now, refuse, emit } = context
    const found = storedAt(store, wanted)
    if (!found || found.stored.removed) return { removed: true }
    const { place, stored } = found
    // People who handle reports take away what was reported in places that they don't see, too.
    const isThere = seenPlace(store, userId, place.id) !== undefined || isReported(store, wanted.id)
    if (!isThere || !mayRemove(store, userId, place, stored)) throw refuse('NOT_ALLOWED')
    const until = timeAfter(now, GRACE_MS)
    const unlisted = dropMention(context, stored.mentions, wanted.id)
    const line = tellOfRemoval(context, found)
    const title = retitleThread(context, place, stored.message, null)
    messagesIn(store, place.id).put(wanted.id, { ...stored, removed: { by: userId, until, unlisted, line, title } })
    recount(context, place)
    tellUnread(context, place, stored.message)
    emit('removed', { id: wanted.id, placeId: place.id })
    return { removed: true, restoreUntil: until }
  },

  restore(wanted, context) {
    const { store, userId, now, refuse, emit } = context
    const { place, stored } = findAny(context, wanted)
    const { removed, ...kept } = stored
    if (!removed) return kept.message
    if (removed.until < now) throw refuse('NOT_FOUND')
    if (removed.by !== userId && !moderates(store, userId, place)) throw refuse('NOT_ALLOWED')
    messagesIn(store, place.id).put(wanted.id, kept)
    if (removed.line !== undefined) {
      messagesIn(store, place.id).remove(removed.line)
      context.publish(message, 'removed', { id: removed.line, placeId: place.id })
    }
    recount(context, place)
    tellUnread(context, place, kept.message)
    restoreTitle(context, place, kept.message, removed.title)
    for (const reader of removed.unlisted) {
      const isNews = markOf(store, reader, place).readThrough < kept.message.at
      if (isNews) reopenItem(context, reader, `message:${wanted.id}`)
    }
    emit('restored', kept.message)
    return kept.message
  },

  react({ emoji, ...wanted }, context) {
    const { store, userId, refuse, emit } = context
    const found = find(context, wanted)
    const { reactions } = found.stored.message
    const known = reactions.find(reaction => reaction.emoji === emoji)
    // A reaction can be taken back when its emoji is gone.
    if (!known?.users.includes(userId) && !isEmojiOf(store, found.place, emoji)) throw refuse('NOT_AN_EMOJI')
    const changed = known
      ? reactions.map(reaction => (reaction === known ? { emoji, users: toggled(known.users, userId) } : reaction))
      : [...reactions, { emoji, users: [userId] }]
    const reacted = change(store, found, { reactions: changed.filter(({ users }) => users.length > 0) })
    emit('reacted', reacted)
    return reacted
  },

  vote({ answerIndex, ...wanted }, context) {
    const { store, userId, refuse, emit } = context
    const found = find(context, wanted)
    const { poll } = found.stored.message
    if (!poll) throw refuse('NO_POLL')
    if (poll.closed) throw refuse('POLL_CLOSED')
    if (!poll.answers[answerIndex]) throw refuse('INVALID_ANSWER')
    const answers = poll.answers.map((answer, index) => {
      if (index === answerIndex) return { ...answer, users: toggled(answer.users, userId) }
      // One choice takes the place of another.
      return poll.multi ? answer : { ...answer, users: answer.users.filter(id => id !== userId) }
    })
    const voted = change(store, found, { poll: { ...poll, answers } })
    emit('edited', voted)
    return voted
  },

  closePoll(wanted, context) {
    const { store, userId, refuse, emit } = context
    const found = find(context, wanted)
    const { poll } = found.stored.message
    if (!poll) throw refuse('NO_POLL')
    if (!mayRemove(store, userId, found.place, found.stored)) throw refuse('NOT_YOURS')
    const closed = change(store, found, { poll: { ...poll, closed: true } })
    emit('edited', closed)
    return closed
  },

  setEmbeds({ embeds, suppress, ...wanted }, context) {
    const { store, userId, refuse, emit } = context
    const found = find(context, wanted)
    if (found.stored.message.author.id !== userId) throw refuse('NOT_YOURS')
    const changed = change(store, found, { embeds, ...(suppress !== undefined && { embedsOff: suppress }) })
    emit('edited', changed)
    return changed
  },

  unfurl({ urls, ...wanted }, context) {
    const { store, emit } = context
    const found = find(context, wanted)
    const { embedsOff, text } = found.stored.message
    if (embedsOff) return found.stored.message
    // Anybody may ask, so nobody gets to add an address that the author didn't write.
    const known = found.stored.message.embeds ?? []
    const fresh = [...new Set(urls)]
      .filter(url => text.includes(url) && URL.canParse(url) && !known.some(embed => embed.url === url))
      .map(linkCard)
    if (fresh.length === 0) return found.stored.message
    const unfurled = change(store, found, { embeds: [...known, ...fresh] })
    emit('edited', unfurled)
    return unfurled
  },

  list({ placeId, before, limit, ids }, { store, userId, refuse }) {
    if (!seenPlace(store, userId, placeId)) throw refuse('NOT_FOUND')
    if (ids) return { items: ids.flatMap(id => rowOf(messagesIn(store, placeId).get(id))) }
    const list = `messages ${placeId}`
    const last = before === undefined ? undefined : readCursor(before, list)
    if (before !== undefined && last === undefined) throw refuse('INVALID_CURSOR')

    // They lie in the order in which they were said, so only those after the page are looked at.
    const all = [...messagesIn(store, placeId).values()].filter(({ removed }) => !removed)
    let end = all.length
    while (last !== undefined && end > 0 && positionOf(all[end - 1]) >= last) end--
    const page = all.slice(Math.max(0, end - limit), end)
    const items = page.flatMap(rowOf)
    return end > limit ? { items, next: makeCursor(list, positionOf(page[0])) } : { items }
  },

  get(wanted, context) {
    const { place, stored } = find(context, wanted)
    return { ...stored.message, parentId: parentOf(place) }
  },
})

/** A server keeps who took away what others said, and says so where it stood. Answers the id of that line. */
function tellOfRemoval(change: Change & { readonly userId: string }, { place, stored }: Found): string | undefined {
  const { store, userId: by } = change
  if (!('channel' in place) || isOwn(store, by, stored.message)) return undefined
  const { author, authorName } = stored.message
  const target = { targetId: author.id, targetName: authorName }
  recordDeed(change, {
    serverId: place.channel.serverId,
    kind: 'moderation',
    by,
    ...target,
    detail: { action: 'deleted' },
  })
  return say(change, place, by, {
    kind: 'moderated',
    text: authorName,
    data: { action: 'deleted', target: authorName },
  }).id
}

const rowOf = (stored: StoredMessage | undefined) =>
  stored && !stored.removed ? [{ type: 'message' as const, message: stored.message }] : []

const positionOf = (stored: StoredMessage | undefined) => `${stored?.message.at} ${stored?.message.id}`

type Found = { readonly place: Place; readonly stored: StoredMessage }

type Wanted = { readonly id: string; readonly placeId?: string | undefined }

/** A message that the caller may do with what the command does. */
function find(context: AnyCaller & Caller, wanted: Wanted): Found {
  const found = findAny(context, wanted)
  if (found.stored.removed) throw context.refuse('NOT_FOUND')
  return found
}

/** Also one that was taken away. */
function findAny(context: AnyCaller & Caller, wanted: Wanted): Found {
  const found = storedAt(context.store, wanted)
  if (!found) throw context.refuse('NOT_FOUND')
  placeFor(context, found.place.id)
  return found
}

/** A message, whoever asks. */
function storedAt(store: Store, { id, placeId }: Wanted): Found | undefined {
  const place = placeAt(store, placeId ?? messagePlaces(store).get(id) ?? '')
  const stored = place && messagesIn(store, place.id).get(id)
  return stored && { place, stored }
}

const isReported = (store: Store, messageId: string) =>
  [...reports(store).values()].some(report => report.messageId === messageId && report.to === 'server')

function change(store: Store, { place, stored }: Found, fields: Partial<Message>): Message {
  const changed = { ...stored.message, ...fields }
  messagesIn(store, place.id).put(changed.id, { ...stored, message: changed })
  return changed
}

const mayRemove = (store: Store, userId: string, place: Place, { message }: StoredMessage) =>
  isOwn(store, userId, message) || moderates(store, userId, place)

/** A bot's reply belongs to whom it was made for, and to the bot's maker: either may undo it. */
const isOwn = (store: Store, userId: string, { author, data }: Message): boolean =>
  author.id === userId || data?.for_id === userId || bots(store).get(author.id)?.makerId === userId

const toggled = (users: readonly string[], userId: string) =>
  users.includes(userId) ? users.filter(id => id !== userId) : [...users, userId]
