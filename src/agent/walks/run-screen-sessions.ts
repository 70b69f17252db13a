import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import { onAnswersLost } from '#live/try-again.ts'
import { Call, Walk } from '#modules/screen/data.ts'
import { toastFailure } from '#src/backend/backend.ts'
import type { ModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { Stop } from '#src/lib/listeners.ts'
import { itemIsEvent, payloadOf } from '#src/records/event-topics.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'
import { keepChanges } from '../components/earlier-changes.ts'
import { leadAsBot, stopLeadingAsBot } from '../following/leading.ts'
import { removeBotScreenSession, upsertBotScreenSession } from '../screen-tool/screen-stores.ts'
import { inOneWindow } from './in-one-window.ts'

const STEP_LENGTH = 60
const WALK_EVENTS = ['led', 'stepped', 'moved']
/** No bot waits longer for an answer. */
const CALL_MS = 30_000
/** Once the connection is back, what was missed comes within this time. */
const CATCH_UP_MS = 2_000

/** What the page reads of a walk and of a call. */
const BotWalk = Walk.pick({ id: true, botId: true, personId: true, state: true, updatedAt: true }).partial({
  updatedAt: true,
})
type BotWalk = ReturnType<typeof BotWalk.parse>
const BotCall = Call.omit({ result: true }).partial({ input: true, createdAt: true })
type BotCall = ReturnType<typeof BotCall.parse>

/** From then on the page keeps account of its components for agents, so it waits until one comes. */
const loadScreenTool = () => import('../screen-tool/run-screen-call.ts')

type Connection = Pick<ModulesConnection, 'client' | 'transport'>

/** Lets bots lead the person around this screen: shows their walks, and runs what they ask for. */
export function runBotScreenSessions({ client, transport }: Connection, personId: string): Stop {
  const walks = new Map<string, BotWalk>()
  const names = new Map<string, Promise<string>>()
  const steps = new Map<string, string>()
  const running = new Map<AbortController, string>()
  let backAt = -Infinity
  let isStopped = false

  const abortCalls = (walkId?: string) => {
    for (const [controller, ownWalk] of running) {
      if (walkId === undefined || ownWalk === walkId) controller.abort(new Error('The person stopped this.'))
    }
  }

  const nameOf = (botId: string) => {
    const ask = async () => {
      const bot = await client.call('bot.get', { id: botId }).catch(() => undefined)
      return isRecord(bot) && typeof bot.name === 'string' && bot.name ? bot.name : 'Your bot'
    }
    const name = names.get(botId) ?? ask()
    names.set(botId, name)
    return name
  }

  /** Events may come in any order: an older one says nothing new. */
  const keep = (walk: BotWalk): BotWalk => {
    const known = walks.get(walk.id)
    if (known?.updatedAt && walk.updatedAt && Date.parse(known.updatedAt) > Date.parse(walk.updatedAt)) return known
    walks.set(walk.id, walk)
    return walk
  }
  const walkOf = async (id: string) =>
    walks.get(id) ??
    client
      .call('screen.get', { id })
      .then(walk => keep(BotWalk.parse(walk)))
      .catch(() => undefined)

  const move = (command: 'screen.stop' | 'screen.carryOn', id: string, failure: string) => {
    void toastFailure(client.call(command, { id, requestId: `${command}:${id}:${randomId()}` }), failure)
  }
  const stop = (id: string) => {
    // The person shouldn't have to wait for the backend until the bot lets go.
    abortCalls(id)
    move('screen.stop', id, "Couldn't stop. Try again.")
  }

  async function takeWalk(heard: BotWalk) {
    const walk = keep(heard)
    if (walk !== heard) return
    const { id, botId, state } = walk
    const isLive = state === 'live'
    if (isLive) void loadScreenTool().catch(() => {}) // the first call tries again
    else abortCalls(id)
    const bot = await nameOf(botId)
    if (isStopped || walks.get(id) !== walk) return
    const step = steps.get(id)
    const session = { id, bot, ...(step !== undefined && { step }) }
    if (isLive) {
      upsertBotScreenSession({ ...session, stop: () => stop(id) })
      leadAsBot(botId, bot, step)
    } else {
      const carryOn = () => move('screen.carryOn', id, "Couldn't carry on. Try again.")
      upsertBotScreenSession({ ...session, stop: () => {}, carryOn })
      stopLeadingAsBot(botId)
    }
  }

  async function takeCall({ id, walkId, kind, input }: BotCall) {
    const controller = new AbortController()
    const { signal } = controller
    running.set(controller, walkId)
    const isSuggestion = kind === 'suggest'
    try {
      const asked = await walkOf(walkId)
      if (!asked) return
      const bot = await nameOf(asked.botId)
      await inOneWindow(`screen call ${id}`, async () => {
        // A suggestion may also come once the walk is over.
        const walk = walks.get(walkId)
        const isAllowed = walk?.personId === personId && (isSuggestion || walk.state === 'live')
        if (!isAllowed || signal.aborted) return
        const step = kind === 'act' ? lastStepOf(input) : undefined
        if (step !== undefined) {
          steps.set(walkId, step)
          leadAsBot(walk.botId, bot, step)
        }
        const call = { id, bot, call: kind, input: JSON.stringify(input ?? {}) }
        const { runScreenCall } = await loadScreenTool()
        const result = await runScreenCall(call, signal)
        if (isSuggestion || signal.aborted) return
        const ok = !('error' in JSON.parse(result))
        const answer = { id: walkId, callId: id, ok, result, requestId: `screen.finish:${id}` }
        await client.call('screen.finish', answer).catch(() => {}) // the bot hears that it has expired
      })
    } finally {
      running.delete(controller)
    }
  }

  /** A stream tells again what was missed, long after the bot gave up. Otherwise the page's clock may be wrong. */
  const isMissed = ({ createdAt = '' }: BotCall) =>
    performance.now() - backAt < CATCH_UP_MS && Date.now() - Date.parse(createdAt) > CALL_MS

  async function hear(item: unknown) {
    const payload = payloadOf(item)
    if (WALK_EVENTS.some(event => itemIsEvent(item, event))) {
      const { data: walk } = BotWalk.safeParse(payload)
      if (walk) await takeWalk(walk)
    } else if (itemIsEvent(item, 'asked')) {
      const { data: call } = BotCall.safeParse(payload)
      if (call && !isMissed(call) && (call.state === 'waiting' || call.kind === 'suggest')) await takeCall(call)
    }
  }

  keepChanges()
  // The browser's own agent is offered the same tools.
  if ('modelContext' in document) void loadScreenTool().catch(reportError)

  const stopWaiting = onAnswersLost(() => (backAt = performance.now()))
  const topic = `members:${personId}:screens`
  const stopWatching = topicMultiplexer(transport)(
    [{ topic, handle: item => void hear(item).catch(reportError) }],
    () => {},
  )
  return () => {
    isStopped = true
    stopWatching()
    stopWaiting()
    abortCalls()
    for (const { id, botId } of walks.values()) {
      stopLeadingAsBot(botId)
      removeBotScreenSession(id)
    }
  }
}

/** What the bot is about to touch last. */
function lastStepOf(input: unknown): string | undefined {
  const steps: readonly unknown[] = isRecord(input) && Array.isArray(input.steps) ? input.steps : []
  const last = steps.at(-1)
  return isRecord(last) && typeof last.ref === 'string' ? last.ref.slice(0, STEP_LENGTH) : undefined
}
