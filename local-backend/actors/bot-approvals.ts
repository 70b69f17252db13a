import type { Ask } from '#modules/ask/data.ts'
import type { ReplyPartOf } from '#modules/message/bot-reply.ts'
import { asks, closeAsk, putAsk, whenAnswered } from '../places/asks.ts'
import { nameOf } from '../people/accounts.ts'
import { bareId } from '../places/places.ts'
import type { Change } from '../server/change.ts'
import { Refusal } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { add, does, ends, placeOf, report, tell, writes, type Speech, type Wish } from './bot-speech.ts'
import { leadPerson } from './bot-walks.ts'
import { definePlay } from './plays.ts'

type Wait = { readonly speech: Speech; readonly about: keyof typeof TITLES }

/** What a bot was about to do, by the ask on which it waits. */
const waiting = (store: Store) => store.table<Wait>('botWaits')

const REASON = 'It changes something for everybody.'
const TITLES = { step: 'Approve this step?', tour: 'Let a bot lead you over your screen?' }

const PLAN = ['See what it changes', 'Get a yes', 'Do it']

/** The plan of whoever has come to one of its steps. */
export const planAt = (reached: number): ReplyPartOf<'plan'> => ({
  type: 'plan',
  steps: PLAN.map((text, index) => ({
    text,
    status: index < reached ? 'done' : index === reached ? 'active' : 'pending',
  })),
})

/** Asks the person for a yes, and goes on when they answered. A step is approved where the bot tells of it. */
export function askFor(change: Change, { speech, wish }: Wish, about: Wait['about']) {
  const { botId, placeId, personId } = speech
  const { id } = putAsk(change, {
    askedBy: { kind: 'bot', id: botId },
    placeId: bareId(placeId),
    askedOf: personId,
    askedFor: personId,
    personOnly: true,
    title: TITLES[about],
    request: wish.slice(0, 300),
    options: [
      { value: 'yes', label: 'Approve', recommended: true },
      { value: 'no', label: 'Decline' },
    ],
  })
  waiting(change.store).put(id, { speech, about })
  if (about === 'tour') return
  const what = 'do what you asked for'
  add(change, speech, { type: 'approval', key: id, what, command: wish.slice(0, 300), why: REASON, status: 'pending' })
}

const carryOut = definePlay('bot carries out', ({ speech }: { speech: Speech }) => [
  ...does(speech, { tool: 'sandbox.run', arg: 'play --nothing-changes', output: 'Nothing was changed.' }),
  { afterMs: 0, run: change => movePlan(change, speech, PLAN.length) },
  ...writes(speech, 'Done. Well, played: nothing left this machine.'),
  ends(speech, { undo: 'ready' }),
])

const movePlan = (change: Change, speech: Speech, reached: number) =>
  tell(change, speech, ({ parts }) => ({ parts: parts.map(part => (part.type === 'plan' ? planAt(reached) : part)) }))

whenAnswered('bot', (change, { id: askId, answer: given }: Ask) => {
  const { speech, about } = waiting(change.store).get(askId) ?? {}
  if (!speech || !given) return
  const isYes = given.values.includes('yes')
  const { botId, placeId } = speech
  if (isYes && !placeOf(change.store, speech)) {
    throw new Refusal(409, 'MOVE_NOT_ALLOWED', `${nameOf(change.store, botId)} isn’t listening here now`)
  }
  waiting(change.store).remove(askId)
  if (about === 'tour') {
    if (!isYes) return sayMore(change, speech)
    return leadPerson(change, { botId, placeId, personId: given.by, askId, show: 'How to find a message again' })
  }
  const decided = { status: isYes ? 'approved' : 'declined', by: nameOf(change.store, given.by) }
  tell(change, speech, ({ parts }) => ({
    parts: parts.map(part => (part.type === 'approval' && part.key === askId ? { ...part, ...decided } : part)),
  }))
  if (!isYes) return report.begin(change, speech.messageId, { speech, text: LEFT })
  movePlan(change, speech, 2)
  carryOut.begin(change, speech.messageId, { speech })
})

/** Withdraws what a bot that is gone still asks for, and ends its replies. */
export function dropRequests(change: Change, botId: string) {
  const { store } = change
  for (const [askId, { speech }] of [...waiting(store).entries()].filter(([, wait]) => wait.speech.botId === botId)) {
    const ask = asks.rows(store).get(askId)
    if (ask?.state === 'waiting') closeAsk(change, ask, { outcome: 'the bot is gone' }, 'withdrawn')
    waiting(store).remove(askId)
    tell(change, speech, () => ({}))
  }
}

const LEFT = 'All right, I’ll leave it as it is.'

function sayMore(change: Change, speech: Speech) {
  const messageId = change.newId()
  report.begin(change, messageId, { speech: { ...speech, messageId }, text: LEFT })
}
