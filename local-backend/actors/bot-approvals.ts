import type { Ask } from '#modules/ask/data.ts'
import { putAsk, whenAnswered } from '../places/asks.ts'
import { bareId } from '../places/bots.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { report, type Speech, type Wish } from './bot-speech.ts'
import { leadPerson } from './bot-walks.ts'

type Wait = { readonly speech: Speech; readonly about: keyof typeof TITLES }

/** What a bot was about to do, by the ask on which it waits. */
const waiting = (store: Store) => store.table<Wait>('botWaits')

const TITLES = { step: 'Approve this step?', tour: 'Let a bot lead you over your screen?' }

/** Asks the person for a yes, and goes on when they answered. */
export function askFor(change: Change, { speech, personId, wish }: Wish, about: Wait['about']) {
  const { botId, placeId } = speech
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
}

whenAnswered('bot', (change, { id: askId, answer: given }: Ask) => {
  const { speech, about } = waiting(change.store).get(askId) ?? {}
  if (!speech || !given) return
  waiting(change.store).remove(askId)
  const isYes = given.values.includes('yes')
  const { botId, placeId } = speech
  if (isYes && about === 'tour') {
    return leadPerson(change, { botId, placeId, personId: given.by, askId, show: 'How to find a message again' })
  }
  const text = isYes ? 'Done. Well, played: nothing left this machine.' : 'All right, I’ll leave it as it is.'
  const messageId = change.newId()
  report.begin(change, messageId, { speech: { ...speech, messageId }, text })
})
