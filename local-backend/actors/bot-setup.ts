import { bot as contract } from '#modules/bot/contract.ts'
import { findNamesake, makeBot } from '../modules/bot-making.ts'
import { bots } from '../places/bots.ts'
import type { Change } from '../server/change.ts'
import { Refusal } from '../server/endpoint.ts'
import { shortLine } from '../server/fields.ts'
import type { Store } from '../server/store.ts'
import { definePlay } from './plays.ts'
import { stepsOf, write } from './sessions.ts'

/** A conversation in which a bot is made, or changed when it is there already. */
export type Setup = {
  readonly id: string
  readonly userId: string
  readonly placeId?: string | undefined
  readonly botId?: string | undefined
}
export const setups = (store: Store) => store.table<Setup>('botSetups')
export const setupSession = (id: string) => `setup:${id}`

const NAMES = ['Quip', 'Wren', 'Tally', 'Pebble', 'Juno', 'Sparrow', 'Moss', 'Comet', 'Fern', 'Otter']

/** No model runs here, so the bot's job is what the person wrote, word for word. */
const making = definePlay('bot setup', ({ text, ...setup }: Setup & { readonly text: string }) =>
  stepsOf({
    session: setupSession(setup.id),
    goesOn: () => true,
    beats: [
      { say: setup.botId ? 'I’ll write that down as its job.' : 'I’ll make a bot that does just that.' },
      { tool: setup.botId ? 'bot.update' : 'bot.create' },
      { run: change => (setup.botId ? changeJob(change, setup.botId, text) : make(change, setup, text)) },
    ],
  }),
)

export const hearInSetup = (change: Change, setup: Setup, text: string) =>
  making.begin(change, setup.id, { ...setup, text })

export function stopSetup(change: Change, id: string) {
  if (!making.isOn(change.store, id)) return
  making.end(change, id)
  write(change, setupSession(id), { type: 'stopped' })
}

function make(change: Change, { id, userId, placeId }: Setup, text: string) {
  const free =
    NAMES.find(name => !placeId || !findNamesake(change.store, placeId, name)) ?? `Bot-${change.newId().slice(0, 6)}`
  const wanted = { name: free, job: shortLine(text, 4000), personality: 'Warm and brief', face: free.toLowerCase() }
  const refuse = (code: string) => new Refusal(409, code, code)
  try {
    const { bot, isNew } = makeBot({ ...change, userId, refuse }, wanted, placeId)
    if (isNew) change.publish(contract, 'created', bot)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    write(change, setupSession(id), { type: 'text', text: 'You may not make a bot here. Ask whoever runs this place.' })
  }
}

function changeJob({ store, now, publish }: Change, botId: string, text: string) {
  const known = bots(store).get(botId)
  if (!known) return
  const changed = { ...known, job: shortLine(text, 4000), updatedAt: now }
  bots(store).put(botId, changed)
  publish(contract, 'updated', changed)
}
