import { isRecord } from '#core/json-schema.ts'
import { bot as botContract } from '#modules/bot/contract.ts'
import { screen } from '#modules/screen/contract.ts'
import { Call, Walk } from '#modules/screen/data.ts'
import { callContract, toastFailure } from '#src/backend/backend.ts'
import type { ModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { Stop } from '#src/lib/listeners.ts'
import { itemIsEvent, payloadOf } from '#src/records/event-topics.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'
import { keepChanges } from '../components/earlier-changes.ts'
import { removeBotScreenSession, upsertBotScreenSession } from '../screen-tool/screen-stores.ts'
import type { FollowMode } from './follow-mode.ts'
import { inOneWindow } from './in-one-window.ts'

const STEP_LENGTH = 60
const WALK_EVENTS = ['led', 'stepped', 'moved']
/** No bot waits longer for an answer. */
const CALL_MS = 30_000

/** From then on the page keeps account of its components for agents, so it waits until one comes. */
const loadScreenTool = () => import('../screen-tool/run-screen-call.ts')

type Connection = Pick<ModulesConnection, 'client' | 'transport'>

/** Lets bots lead the person around this screen: shows their walks, and runs what they ask for. */
export function runBotScreenSessions({ client, transport }: Connection, personId: string, follow: FollowMode): Stop {
  const walks = new Map<string, Walk>()
  const names = new Map<string, Promise<string>>()
  const steps = new Map<string, string>()
  const running = new Map<AbortController, string>()
  let isStopped = false

  const abortCalls = (walkId?: string) => {
    for (const [controller, ownWalk] of running) {
      if (walkId === undefined || ownWalk === walkId) controller.abort(new Error('The person stopped this.'))
    }
  }

  const nameOf = (botId: string) => {
    const asked = names.get(botId) ?? callContract(client, botContract, 'get', { id: botId }).then(({ name }) => name)
    const name = asked.then(
      known => known || 'Your bot',
      () => 'Your bot',
    )
    names.set(botId, name)
    return name
  }

  /** Events may come in any order: an older one says nothing new. */
  const keep = (walk: Walk): Walk => {
    const known = walks.get(walk.id)
    if (known && Date.parse(known.updatedAt) > Date.parse(walk.updatedAt)) return known
    walks.set(walk.id, walk)
    return walk
  }
  const walkOf = async (id: string) =>
    walks.get(id) ?? callContract(client, screen, 'get', { id }).then(keep, () => undefined)

  const move = (command: 'stop' | 'carryOn', id: string, failure: string) => {
    void toastFailure(callContract(client, screen, command, { id }), failure)
  }
  const stop = (id: string) => {
    // The person shouldn't have to wait for the backend until the bot lets go.
    abortCalls(id)
    move('stop', id, "Couldn't stop. Try again.")
  }

  async function takeWalk(heard: Walk) {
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
      follow.leadAsBot(botId, bot, step)
    } else {
      const carryOn = () => move('carryOn', id, "Couldn't carry on. Try again.")
      upsertBotScreenSession({ ...session, stop: () => {}, carryOn })
      follow.stopLeadingAsBot(botId)
    }
  }

  async function takeCall({ id, walkId, kind, input }: Call) {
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
          follow.leadAsBot(walk.botId, bot, step)
        }
        const call = { id, bot, call: kind, input: JSON.stringify(input ?? {}) }
        const { runScreenCall } = await loadScreenTool()
        const { ok, output } = await runScreenCall(call, signal)
        if (isSuggestion || signal.aborted) return
        const answer = { id: walkId, callId: id, ok, result: output, requestId: `screen.finish:${id}` }
        await callContract(client, screen, 'finish', answer).catch(() => {}) // the bot hears that it has expired
      })
    } finally {
      running.delete(controller)
    }
  }

  async function hear(item: unknown) {
    const payload = payloadOf(item)
    if (WALK_EVENTS.some(event => itemIsEvent(item, event))) {
      const { data: walk } = Walk.safeParse(payload)
      if (walk) await takeWalk(walk)
    } else if (itemIsEvent(item, 'asked')) {
      const { data: call } = Call.safeParse(payload)
      // A stream tells again what was missed, long after the bot gave up.
      if (!call || Date.now() - Date.parse(call.createdAt) > CALL_MS) return
      if (call.state === 'waiting' || call.kind === 'suggest') await takeCall(call)
    }
  }

  keepChanges()
  // Whoever operates this browser is offered the same tools.
  if ('modelContext' in document) void loadScreenTool().catch(reportError)

  const topic = `members:${personId}:screens`
  const stopWatching = topicMultiplexer(transport)(
    [{ topic, handle: item => void hear(item).catch(reportError) }],
    () => {},
  )
  return () => {
    isStopped = true
    stopWatching()
    abortCalls()
    for (const { id, botId } of walks.values()) {
      follow.stopLeadingAsBot(botId)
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
