import type { Ask } from '#modules/ask/data.ts'
import type { Bot } from '#modules/bot/data.ts'
import type { Message } from '#modules/message/data.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import { putAsk, whenAnswered } from '../places/asks.ts'
import { botChats, endBotChat, sayInBotChat, startBotChat } from '../places/bot-chats.ts'
import { bots, botsIn } from '../places/bots.ts'
import { messagesIn } from '../places/messages.ts'
import type { Place } from '../places/places.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { noteDecision } from './bot-decisions.ts'
import { writes, type Speech } from './bot-speech.ts'
import { definePlay, type Step } from './plays.ts'

/*
 * No model runs here, so the bots play a part, and say so. A bot answers who names it, who answers it, and everybody in
 * a chat of two. The first of these words in the message chooses the part:
 *
 * - "deploy", "publish" or "delete": it asks for approval and goes on when it is answered
 * - "fail" or "retry": it breaks off in the middle, says why, and tries again
 * - "discuss": it talks to the other bots of the place first
 * - anything else: it explains this
 */
const PARTS = {
  approval: /\b(?:deploy|publish|delete)/i,
  failure: /\b(?:fail|retry)/i,
  discussion: /\bdiscuss/i,
}
type Part = keyof typeof PARTS | 'answer'

type Scene = {
  readonly speech: Speech
  readonly name: string
  readonly personId: string
  readonly wish: string
  /** The other bots of the place. */
  readonly others: readonly string[]
}

const SCRIPTS: Record<Part, (scene: Scene) => readonly Step[]> = {
  answer: ({ speech, name }) =>
    writes(
      speech,
      `I’m ${name}. No model runs on this machine, so I only play a part. Try one of these words with me:\n\n` +
        '- **deploy**: I ask for your approval first\n' +
        '- **fail**: I break off in the middle, and try again\n' +
        '- **discuss**: I talk to the other bots here first',
    ),

  approval: scene => [
    ...writes(scene.speech, 'I can do that. It changes something for everybody, so I need a yes first.'),
    { afterMs: 300, run: change => askForApproval(change, scene) },
  ],

  failure: ({ speech }) => [
    ...writes(speech, 'I looked at the last three builds. The first two are fine, and the third'),
    ...writes(speech, 'I lost my model in the middle of the answer. Trying again …'),
    ...writes(speech, 'I looked at the last three builds, this time to the end. All three are fine.'),
  ],

  discussion: scene => [{ afterMs: 500, run: change => discuss(change, scene) }],
}

const answer = definePlay('bot answers', ({ part, ...scene }: Scene & { part: Part }) => SCRIPTS[part](scene))
type Report = { readonly speech: Speech; readonly text: string }
const report = definePlay('bot reports', ({ speech, text }: Report) => writes(speech, text))

/** Lets the bots that a message is meant for answer it. */
export function hearMessage(change: Change, place: Place, heard: Message) {
  const here = botsAt(change.store, place)
  const isLongAgo = Date.parse(heard.at) < Date.now() - 60_000
  if (heard.kind !== 'text' || here.length === 0 || isLongAgo) return
  const wanted = here.filter(bot => isMeant(change.store, place, heard, bot))
  noteDecision(change, place.id, heard.id, here, wanted)
  const part = (Object.keys(PARTS) as (keyof typeof PARTS)[]).find(name => PARTS[name].test(heard.text)) ?? 'answer'
  for (const { id: botId, name } of wanted) {
    const messageId = change.newId()
    const speech = { botId, placeId: place.id, messageId, replyTo: heard.id }
    const others = here.map(({ id }) => id).filter(id => id !== botId)
    answer.begin(change, messageId, { part, speech, name, personId: heard.author.id, wish: heard.text, others })
  }
}

function botsAt(store: Store, place: Place): Bot[] {
  const there =
    'chat' in place
      ? place.chat.members.flatMap(({ id }) => bots(store).get(id) ?? [])
      : botsIn(store, `channel:${place.channel.id}`)
  return there.filter(({ paused }) => !paused)
}

function isMeant(store: Store, place: Place, { text, replyTo }: Message, { id, name }: Bot): boolean {
  const isAlone = 'chat' in place && place.chat.members.length === 2
  const answered = replyTo && messagesIn(store, place.id).get(replyTo)?.message.author.id
  return isAlone || answered === id || mentionsName(name, text)
}

/** What a bot was about to answer, by the ask on which it waits. */
const waiting = (store: Store) => store.table<Speech>('botWaits')

function askForApproval(change: Change, { speech, personId, wish }: Scene) {
  const { botId, placeId } = speech
  const { id } = putAsk(change, {
    askedBy: { kind: 'bot', id: botId },
    // A channel's questions are kept under its bare id.
    placeId: placeId.replace(/^channel:/, ''),
    askedOf: personId,
    askedFor: personId,
    personOnly: true,
    title: 'Approve this step?',
    request: wish.slice(0, 300),
    reason: 'It can’t be taken back.',
    options: [
      { value: 'yes', label: 'Approve', recommended: true },
      { value: 'no', label: 'Decline' },
    ],
  })
  waiting(change.store).put(id, speech)
}

whenAnswered('bot', (change, { id, answer: given }: Ask) => {
  const speech = waiting(change.store).get(id)
  if (!speech) return
  waiting(change.store).remove(id)
  const text = given?.values.includes('yes')
    ? 'Done. Well, played: nothing left this machine.'
    : 'All right, I’ll leave it as it is.'
  const messageId = change.newId()
  report.begin(change, messageId, { speech: { ...speech, messageId }, text })
})

const TURN_MS = 1200
const TURNS = ['What do you know about this?', 'Only what stands here. I’d keep it simple.', 'Then that’s our answer.']

type Discussion = { readonly chatId: string; readonly speech: Speech }

const discussion = definePlay('bots discuss', ({ chatId, speech }: Discussion) => [
  ...TURNS.map((text, turn) => ({ afterMs: TURN_MS, run: (change: Change) => takeTurn(change, chatId, turn, text) })),
  ...writes(speech, 'We talked it over, and all of us would keep it simple.'),
  { afterMs: 100, run: change => conclude(change, chatId, speech) },
])

function discuss(change: Change, { speech, wish, personId, others }: Scene) {
  const { botId, placeId, replyTo, messageId } = speech
  if (others.length === 0) {
    return report.begin(change, messageId, { speech, text: 'I’d like to, but there is no other bot here.' })
  }
  const origin = { kind: 'message' as const, place: placeId, messageId: replyTo, by: personId }
  const { id: chatId } = startBotChat(change, { bots: [botId, ...others], why: wish.slice(0, 2000), origin })
  discussion.begin(change, chatId, { chatId, speech })
}

/** A person may have stopped the chat. */
function takeTurn(change: Change, chatId: string, turn: number, text: string): boolean {
  const chat = botChats.rows(change.store).get(chatId)
  if (chat?.state !== 'talking') return false
  const authorId = chat.bots[turn % chat.bots.length] ?? chat.startedBy
  sayInBotChat(change, chat, { authorId, kind: 'bot', text })
  return true
}

function conclude(change: Change, chatId: string, { botId, placeId, messageId }: Speech) {
  const chat = botChats.rows(change.store).get(chatId)
  if (chat?.state === 'talking') endBotChat(change, chat, botId, { place: placeId, messageId })
}
