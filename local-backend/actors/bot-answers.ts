import type { Bot } from '#modules/bot/data.ts'
import type { Message } from '#modules/message/data.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import { botsIn } from '../places/bots.ts'
import { messagesIn, withNames } from '../places/messages.ts'
import type { Place } from '../places/places.ts'
import { bareId } from '../places/places.ts'
import { projects } from '../places/projects.ts'
import { mayAround, maySpeak } from '../places/scopes.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { askFor, planAt } from './bot-approvals.ts'
import { noteDecision } from './bot-decisions.ts'
import { discuss } from './bot-discussions.ts'
import { add, does, ends, writes, type Wish } from './bot-speech.ts'
import { hearInChannel } from './coordinator.ts'
import { definePlay, type Step } from './plays.ts'

/*
 * No model runs here, so the bots play a part, and say so. A bot answers who names it, who answers it, and everybody in
 * a chat of two. The first of these lines with a word that stands in the message chooses the part:
 *
 * - "deploy", "publish" or "delete": it makes a plan, asks for approval and goes on when it is answered
 * - "fail" or "retry": it breaks off in the middle and says why; asked for the same again, it gets to the end
 * - "discuss": it talks to the other bots of the place first
 * - "show me": it asks whether it may lead the person around their screen, and does
 * - anything else: it explains this
 */
const PARTS = {
  approval: /\b(?:deploy|publish|delete)/i,
  failure: /\b(?:fail|retry)/i,
  discussion: /\bdiscuss/i,
  tour: /\bshow me\b/i,
}
type Part = keyof typeof PARTS | 'recovery' | 'answer'

type Scene = Wish & { readonly name: string; readonly others: readonly string[] }

const LISTENS = { tool: 'message.list', did: 'Read what was said here', doing: 'Reading what was said here' }
const LOOKS = { tool: 'sandbox.run', arg: 'builds --last 3', output: '#211 passed\n#212 passed\n#213 passed' }

const SCRIPTS: Record<Part, (scene: Scene) => readonly Step[]> = {
  answer: ({ speech, name }) => [
    ...does(speech, LISTENS),
    ...writes(
      speech,
      `I’m ${name}. No model runs on this machine, so I only play a part. Try one of these words with me:\n\n` +
        '- **deploy**: I make a plan, and ask for your approval\n' +
        '- **fail**: I break off in the middle, until you try again\n' +
        '- **discuss**: I talk to the other bots here first\n' +
        '- **show me** around: I lead you over your own screen',
    ),
    ends(speech),
  ],

  approval: scene => [
    ...does(scene.speech, LISTENS),
    { afterMs: 300, run: change => add(change, scene.speech, planAt(1)) },
    ...writes(scene.speech, 'I can do that. It changes something for everybody, so I need a yes first.'),
    { afterMs: 300, run: change => askFor(change, scene, 'step') },
  ],

  failure: ({ speech }) => [
    ...does(speech, LOOKS),
    ...writes(speech, 'I looked at the last three builds. The first two are fine, and the third'),
    ends(speech, { status: 'error', error: 'I lost my model in the middle of the answer.' }),
  ],

  recovery: ({ speech }) => [
    ...does(speech, LOOKS),
    ...writes(speech, 'I looked at the last three builds, this time to the end. All three are fine.'),
    ends(speech),
  ],

  discussion: scene => [{ afterMs: 500, run: change => discuss(change, scene, scene.others) }],

  tour: scene => [
    ...writes(scene.speech, 'I’d love to. It’s your screen, so I need a yes first.'),
    ends(scene.speech),
    { afterMs: 300, run: change => askFor(change, scene, 'tour') },
  ],
}

const answer = definePlay('bot answers', ({ part, ...scene }: Scene & { part: Part }) => SCRIPTS[part](scene))

/** Lets the bots that a message is meant for answer it. */
export function hearMessage(change: Change, place: Place, heard: Message) {
  const here = botsIn(change.store, place.id).filter(
    ({ id, paused }) => !paused && maySpeak(change.store, id, place.id),
  )
  const isLongAgo = Date.parse(heard.at) < Date.now() - 60_000
  if (heard.kind !== 'text' || isLongAgo) return
  // A project's page shows what its coordinator hears, and no bot's answers.
  if (projects(change.store).get(bareId(place.id))) return hearInChannel(change, heard, bareId(place.id))
  if (here.length === 0 || !mayAround(change.store, heard.author.id, place.id, 'can_ask_bots')) return
  const wanted = here.filter(bot => isMeant(change.store, place, heard, bot))
  noteDecision(change, place.id, heard.id, here, wanted)
  const wished = (Object.keys(PARTS) as (keyof typeof PARTS)[]).find(name => PARTS[name].test(heard.text)) ?? 'answer'
  const part = wished === 'failure' && hasFailed(change.store, place.id, heard.text) ? 'recovery' : wished
  const wish = withNames(heard.text)
  for (const { id: botId, name } of wanted) {
    const messageId = change.newId()
    const speech = { botId, placeId: place.id, messageId, replyTo: heard.id, personId: heard.author.id }
    const others = here.map(({ id }) => id).filter(id => id !== botId)
    answer.begin(change, messageId, { part, speech, name, wish, others })
  }
}

/** Whether a bot has broken off its answer to the same words. */
function hasFailed(store: Store, placeId: string, text: string): boolean {
  const said = messagesIn(store, placeId)
  return [...said.values()].some(
    ({ message: { data, replyTo } }) => data?.status === 'error' && said.get(replyTo ?? '')?.message.text === text,
  )
}

function isMeant(store: Store, place: Place, { text, replyTo }: Message, { id, name }: Bot): boolean {
  const isAlone =
    'chat' in place && place.chat.members.length === 2 && place.chat.members.some(member => member.id === id)
  const answered = replyTo && messagesIn(store, place.id).get(replyTo)?.message.author.id
  return isAlone || answered === id || mentionsName(name, text)
}
