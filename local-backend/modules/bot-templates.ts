import { randomBytes } from 'node:crypto'
import type { bot } from '#modules/bot/contract.ts'
import type { Bot, BotTemplate } from '#modules/bot/data.ts'
import { planNextRun } from '../actors/triggers.ts'
import { accounts } from '../people/accounts.ts'
import { verifyEmailFirst } from '../people/verified-email.ts'
import { botTemplates } from '../places/bots.ts'
import { connectors, outcomeOf } from '../places/connectors.ts'
import { mayAround, mayInScope } from '../places/scopes.ts'
import { triggers } from '../places/triggers.ts'
import { shortLine, timeAfter } from '../server/fields.ts'
import type { Caller, Handlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { ownBot } from './bot-access.ts'
import { makeBot } from './bot-making.ts'

const DAY_MS = 24 * 3_600_000
const MAX_PER_DAY = 20

type Reserved = { readonly senderId: string; readonly at: string }

/** Who was invited to a template, by `<code> <address>`. */
const reserved = (store: Store) => store.table<Reserved>('botInvites')

type Names = 'shareTemplate' | 'getTemplate' | 'installTemplate' | 'reserveInvites'

export const templateHandlers: Pick<Handlers<typeof bot>, Names> = {
  shareTemplate({ id, plugins = [], connectors: tools = [], routines = [] }, context) {
    const { store, userId, now, emit } = context
    const { name, job, face = name, personality, model, routing } = ownBot(context, id)
    const code = randomBytes(9).toString('base64url')
    const shown = { name, job, face, personality, model, routing }
    const template = { ...shown, code, botId: id, by: userId, plugins, connectors: tools, routines, createdAt: now }
    botTemplates(store).put(template.code, template)
    emit('templateCreated', template)
    return template
  },

  getTemplate: ({ code }, context) => template(context, code),

  installTemplate({ code, placeId, name }, context) {
    const shared = template(context, code)
    const { job, face, personality, model, routing } = shared
    const wanted = { name: name ?? shared.name, job, face, personality, model, routing }
    const { bot: made, isNew } = makeBot(context, wanted, placeId)
    if (!isNew) return made
    context.emit('created', made)
    equip(context, made, shared)
    return made
  },

  reserveInvites({ code, emails }, context) {
    const { store, userId, now, refuse, emit } = context
    const { name: botName, job: botJob, by: botBy } = template(context, code)
    if (!accounts(store).get(userId)?.emailVerifiedAt) throw verifyEmailFirst()
    const table = reserved(store)
    const addresses = [...new Set(emails.map(email => email.toLowerCase()))]
    const fresh = addresses.filter(email => !table.get(`${code} ${email}`))
    const since = timeAfter(now, -DAY_MS)
    const sent = [...table.values()].filter(({ senderId, at }) => senderId === userId && at > since)
    if (sent.length + fresh.length > MAX_PER_DAY) throw refuse('DAILY_LIMIT')
    for (const email of fresh) table.put(`${code} ${email}`, { senderId: userId, at: now })
    const counts = { emails: fresh, skipped: emails.length - fresh.length }
    const reservation = { code, ...counts, senderId: userId, botName, botJob, botBy, at: now }
    if (fresh.length > 0) emit('invitesReserved', reservation)
    return reservation
  },
}

/** Its connectors and routines are the new maker's, who signs in anew. Where they may add none, the bot comes alone. */
function equip(context: Caller, { id, placeId, makerId }: Bot, { connectors: tools, routines }: BotTemplate) {
  const mayConnect = mayAround(context.store, makerId, placeId, 'can_manage_connectors')
  const maySchedule = mayInScope(context.store, makerId, placeId, 'write')
  for (const { name, url } of mayConnect ? tools : []) {
    const connector = { id: context.newId(), placeId, name, url, auth: { kind: 'oauth' as const }, approval: [] }
    const tried = outcomeOf(context.store, { ...connector, protocol: undefined })
    connectors.make(context, { ...connector, ...tried, createdBy: makerId }, 'created')
  }
  for (const { text: what, time, timeZone } of maySchedule ? routines : []) {
    const repeat = { every: 'day' as const, time, timeZone }
    const routine = { placeId, kind: 'schedule' as const, name: shortLine(what, 120), what, repeat }
    const target = { kind: 'bot', id }
    const made = triggers.make(context, { ...routine, target, state: 'on', madeBy: makerId, failures: 0 }, 'created')
    planNextRun(context, made)
  }
}

function template({ store, refuse }: Caller, code: string): BotTemplate {
  const known = botTemplates(store).get(code)
  if (!known) throw refuse('NOT_FOUND')
  return known
}
