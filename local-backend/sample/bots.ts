import { ask } from '#modules/ask/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { askFor, planAt } from '../actors/bot-approvals.ts'
import { add } from '../actors/bot-speech.ts'
import type { Sample } from './parts.ts'

/** Two bots of the team: one with something to say and a question that waits, and one that is paused. */
export function fillBots({ call, change, serverId, projectId, idOf, hoursAgo }: Sample) {
  const [mara, tom, lucia] = [idOf('mara'), idOf('tom'), idOf('lucia')]
  const { items: channels } = call(mara, channel, 'list', { serverId })
  const place = (name: string) => `channel:${channels.find(known => known.name === name)?.id}` as const
  const say = (by: string, placeId: ChatPlaceId, hours: number, text: string, replyTo?: string) =>
    call(by, message, 'send', { placeId, text, replyTo }, hoursAgo(hours)).id

  const releases = {
    name: 'Scout',
    job: 'Answers questions about our releases, and says when something in the plan doesn’t fit together',
    personality: 'Short, friendly, never guesses',
    placeId: place('app'),
  }
  const { id: scout } = call(mara, bot, 'create', releases, hoursAgo(500))
  for (const placeId of [projectId, place('general')]) call(mara, bot, 'join', { id: scout, placeId }, hoursAgo(400))

  const support = {
    name: 'Gull',
    job: 'Reads what people write to support, and sorts it by what they need',
    placeId: place('support'),
  }
  const { id: gull } = call(lucia, bot, 'create', support, hoursAgo(300))
  const sorted = 'Sorted 31 tickets: 12 about photos, 9 about the map, 10 thank-yous. The bottle is a thank-you.'
  say(gull, place('support'), 21, sorted)
  call(lucia, bot, 'pause', { id: gull, paused: true }, hoursAgo(20))

  const question = say(tom, place('app'), 1.9, '@Scout what else has to be done before the 15th?')
  const open =
    'Two cards are open on the board:\n\n1. **Photos arrive once**, due tomorrow\n2. **Store page with the new pictures**, which waits for the mark'
  say(scout, place('app'), 1.89, open, question)

  const wish = say(mara, place('app'), 1.2, '@Scout publish the release notes when the last card is done')
  change(context => {
    const speech = { botId: scout, placeId: place('app'), messageId: context.newId(), replyTo: wish, personId: mara }
    add(context, speech, planAt(1))
    add(context, speech, {
      type: 'text',
      text: 'They’re ready. Publishing them reaches everybody, so I need a yes first.',
    })
    askFor(context, { speech, wish: 'Publish the release notes for the 15th' }, 'step')
  }, hoursAgo(1.18))

  const freeze = {
    askedBy: { kind: 'bot', id: scout },
    placeId: projectId,
    title: 'Is the code frozen?',
    request: 'Noon has passed. May I count what comes in from now on as late?',
    options: [
      { value: 'yes', label: 'Yes, it’s frozen' },
      { value: 'later', label: 'Give it an hour' },
    ],
  }
  const { id: frozen } = call(mara, ask, 'ask', freeze, hoursAgo(26))
  call(idOf('jonas'), ask, 'answer', { id: frozen, value: 'later' }, hoursAgo(25.8))

  const { placeId: chat } = call(mara, directChat, 'open', { members: [{ id: scout, kind: 'bot' }] }, hoursAgo(200))
  const asked = say(mara, chat, 28, 'How many finds were kept without signal last week?')
  say(scout, chat, 27.99, '1,204, and all of them arrived.', asked)
}
