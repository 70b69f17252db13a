import { bot } from '#modules/bot/contract.ts'
import type { Bot } from '#modules/bot/data.ts'
import { accounts, putAccount } from '../people/accounts.ts'
import { botDecisions, botsIn, changeBot, enterPlace, leavePlace, serverOf } from '../places/bots.ts'
import { bans } from '../places/invites.ts'
import { bots, parentOf, placeAt } from '../places/places.ts'
import { checkScope, mayAround, maySpeak, seesScope } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import { givenFields } from '../server/fields.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { ownBot } from './bot-access.ts'
import { findNamesake, makeBot } from './bot-making.ts'
import { removeBot } from './bot-removal.ts'
import { starters } from './bot-starters.ts'
import { templateHandlers } from './bot-templates.ts'

export const botModule = defineHandlers(bot, {
  create({ placeId, ...wanted }, context) {
    const { bot: made, isNew } = makeBot(context, wanted, placeId)
    if (isNew) context.emit('created', made)
    return made
  },

  get: ({ id }, context) => ownBot(context, id),

  update({ id, ...changes }, context) {
    const { store, refuse } = context
    const known = ownBot(context, id)
    const { name = known.name } = changes
    const isTaken = [known.placeId, ...known.alsoIn].some(place => {
      const namesake = findNamesake(store, place, name)
      return namesake && namesake.id !== id
    })
    if (isTaken) throw refuse('NAME_TAKEN')
    const account = accounts(store).get(id)
    if (account && name !== known.name) putAccount(context, { ...account, displayName: name })
    // One chosen model ends the routing between several.
    const isOneModel = changes.model !== undefined && changes.routing === undefined
    return change(context, known, { ...givenFields(changes), ...(isOneModel && { routing: undefined }) })
  },

  join({ id, placeId }, context) {
    const { store, userId, refuse, emit } = context
    const known = ownBot(context, id)
    // It may have left a place of its own with its maker, or been put out of the server.
    const isItsPlace = known.placeId === placeId || known.alsoIn.includes(placeId)
    if (isItsPlace && botsIn(store, placeId).includes(known)) return known
    if (!seesScope(store, userId, placeId)) throw refuse('PLACE_NOT_FOUND')
    const isBanned = bans(store, serverOf(store, placeId) ?? '').get(id) !== undefined
    const mayBring = maySpeak(store, userId, placeId) && mayAround(store, userId, placeId, 'can_create_bots')
    if (isBanned || !mayBring) throw notAllowed('You can’t add this bot here.')
    if (findNamesake(store, placeId, known.name)) throw refuse('NAME_TAKEN')
    enterPlace(context, id, placeId)
    const changed = isItsPlace ? known : change(context, known, { alsoIn: [...known.alsoIn, placeId] })
    emit('joined', { id, placeId, makerId: userId })
    return changed
  },

  leave({ id, placeId: asked }, context) {
    const { userId, refuse, emit } = context
    const known = ownBot(context, id)
    // A thread has the bots of its channel.
    const place = placeAt(context.store, asked)
    const parentId = place && parentOf(place)
    const placeId = parentId ? `channel:${parentId}` : asked
    if ([placeId, `server:${serverOf(context.store, placeId)}`].includes(known.placeId)) throw refuse('HOME_PLACE')
    if (!botsIn(context.store, placeId).includes(known)) return known
    const alsoIn = known.alsoIn.filter(place => place !== placeId)
    leavePlace(context, id, placeId, [known.placeId, ...alsoIn])
    const changed = change(context, known, { alsoIn })
    emit('left', { id, placeId, makerId: userId })
    return changed
  },

  pause: ({ id, paused }, context) => change(context, ownBot(context, id), { paused }),

  remove: ({ id }, context) => removeBot(context, ownBot(context, id), context.userId),

  list({ placeId, ...paging }, context) {
    const { store, userId, refuse } = context
    const all = placeId ? botsIn(store, placeId) : [...bots(store).values()]
    const own = all.filter(({ makerId }) => makerId === userId)
    const page = pageOf({ list: `bots ${userId} ${placeId ?? ''}`, rows: own, keyOf: age, newestFirst: true }, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return page
  },

  listInPlace({ placeId, ...paging }, context) {
    checkScope(context, placeId)
    const rows = botsIn(context.store, placeId, context.userId)
    const page = pageOf({ list: `botsIn ${placeId}`, rows, keyOf: age, newestFirst: true }, paging)
    if (!page) throw context.refuse('INVALID_CURSOR')
    return page
  },

  starters: () => [...starters],

  ...templateHandlers,

  recordDecision({ id, ...decided }, context) {
    const { store, now, newId, emit } = context
    if (!botsIn(store, decided.placeId).includes(ownBot(context, id))) throw notAllowed()
    const decision = { ...decided, id: newId(), botId: id, at: now }
    botDecisions(store, decision.placeId).put(decision.id, decision)
    emit('decisionRecorded', decision)
    return decision
  },

  listDecisions({ placeId, limit }, context) {
    checkScope(context, placeId)
    return [...botDecisions(context.store, placeId).values()].slice(-limit).reverse()
  },
})

const age = ({ createdAt, id }: Bot) => `${createdAt} ${id}`

function change(context: Caller<never>, known: Bot, fields: Partial<Bot>): Bot {
  const names = Object.keys(fields) as (keyof Bot)[] // a bot's own fields
  const isSame = names.every(name => JSON.stringify(fields[name]) === JSON.stringify(known[name]))
  return isSame ? known : changeBot(context, known, fields)
}
