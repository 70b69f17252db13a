import { bot as contract } from '#modules/bot/contract.ts'
import { findNamesake, makeBot } from '../modules/bot-making.ts'
import { accounts, nameOf } from '../people/accounts.ts'
import { changeBot } from '../places/bots.ts'
import { messagePlaces, messagesIn } from '../places/messages.ts'
import { bots, setupChats } from '../places/places.ts'
import type { Change } from '../server/change.ts'
import { Refusal } from '../server/endpoint.ts'
import { shortLine } from '../server/fields.ts'
import type { Store } from '../server/store.ts'
import { definePlay } from './plays.ts'
import { linesFrom, stepsOf, type StoredLine, write } from './sessions.ts'

/** A conversation in which a bot is made, or changed when it is there already. */
export type Setup = {
  readonly id: string
  readonly userId: string
  readonly placeId?: string | undefined
  readonly botId?: string | undefined
}
export const setups = (store: Store) => store.table<Setup>('botSetups')
export const setupSession = (id: string) => `setup:${id}`

const MAX_JOB = 4000

const NAMES = ['Quip', 'Wren', 'Tally', 'Pebble', 'Juno', 'Sparrow', 'Moss', 'Comet', 'Fern', 'Otter']

/** No model runs here, so the bot's job is what the person wrote, word for word. */
const making = definePlay('bot setup', ({ text, ...setup }: Setup & { readonly text: string }) =>
  stepsOf({
    session: setupSession(setup.id),
    goesOn: ({ store }) => accounts(store).get(setup.userId) !== undefined,
    beats: [
      { say: setup.botId ? 'I’ll add that to its job.' : 'I’ll make a bot that does just that.' },
      { tool: setup.botId ? 'bot.update' : 'bot.create' },
      { run: change => (setup.botId ? addToJob(change, setup, text) : make(change, setup, text)) },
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
  const wanted = { name: free, job: shortLine(text, MAX_JOB), personality: 'Warm and brief', face: free.toLowerCase() }
  const refuse = (code: string) => new Refusal(409, code, code)
  try {
    const { bot, isNew } = makeBot({ ...change, userId, refuse }, wanted, placeId, { setup: id })
    if (!isNew) return
    keepAsChat(change, { id, userId })
    change.publish(contract, 'created', bot)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    write(change, setupSession(id), { type: 'text', text: 'You may not make a bot here. Ask whoever runs this place.' })
  }
}

/** Keeps what led to a bot as a chat that only its maker reads. */
function keepAsChat({ store, now, newId }: Change, { id, userId }: Pick<Setup, 'id' | 'userId'>) {
  const placeId = `dm:${id}` as const
  const members = [{ id: userId, kind: 'person' as const }]
  setupChats(store).put(id, { id, placeId, members, archived: true, createdAt: now, updatedAt: now })
  const name = nameOf(store, userId)
  for (const { type, text = '', at } of linesFrom(store, setupSession(id), 0) as readonly StoredLine[]) {
    if (type !== 'message' && type !== 'text') continue
    const said = { id: newId(), placeId, text, at, attachments: [], reactions: [] }
    const message =
      type === 'message'
        ? { ...said, kind: 'text' as const, author: { kind: 'person' as const, id: userId }, authorName: name }
        : {
            ...said,
            kind: 'bot' as const,
            author: { kind: 'bot' as const, id: '' },
            authorName: '',
            data: { status: 'done', parts: [{ type: 'text', text }], for: name, for_id: userId },
          }
    messagesIn(store, placeId).put(message.id, { message, mentions: [] })
    messagePlaces(store).put(message.id, placeId)
  }
}

function addToJob(change: Change, { id, botId = '' }: Setup, text: string) {
  const known = bots(change.store).get(botId)
  if (!known) return
  const job = `${known.job.replace(/[^.!?…]$/, '$&.')} ${shortLine(text, MAX_JOB)}`
  if (job.length <= MAX_JOB) changeBot(change, known, { job })
  else write(change, setupSession(id), { type: 'text', text: 'Its job is too long for that, so I left it as it was.' })
}
