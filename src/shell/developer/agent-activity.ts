import type { ModuleClient } from '#frontend/live/module-client.ts'
import { bot } from '#modules/bot/contract.ts'
import type { Bot, BotDecision } from '#modules/bot/data.ts'
import { callContract, currentProfileId } from '#src/backend/backend.ts'
import { listBots } from '#src/places/directory/bot-chats.ts'

/** What a person's bots are, and how they lately decided whether to answer. It is copied as it is. */
export type AgentActivity = {
  readonly user: { readonly id: string; readonly name: string }
  readonly max_hops: number
  readonly bots: readonly ActivityBot[]
  readonly turns: readonly never[]
  readonly decisions: readonly ActivityDecision[]
}
export type ActivityBot = ReturnType<typeof toActivityBot>
export type ActivityDecision = ReturnType<typeof toActivityDecision>

const MAX_PLACES = 20
const MAX_DECISIONS = 200

export async function readActivity(client: ModuleClient): Promise<AgentActivity> {
  const bots = await listBots(client)
  const places = [...new Set(bots.flatMap(({ placeId, alsoIn }) => [placeId, ...alsoIn]))].slice(0, MAX_PLACES)
  const lists = await Promise.allSettled(
    places.map(placeId => callContract(client, bot, 'listDecisions', { placeId, limit: 20 })),
  )
  const id = currentProfileId() ?? ''
  return {
    user: { id, name: id },
    max_hops: 5,
    bots: bots.map(toActivityBot),
    turns: [],
    decisions: lists
      .flatMap(list => (list.status === 'fulfilled' ? list.value : []))
      .map(toActivityDecision)
      .sort((a, b) => b.at - a.at)
      .slice(0, MAX_DECISIONS),
  }
}

const toActivityBot = ({ id: key, name, placeId, paused = false, model, routing }: Bot) => ({
  key,
  name,
  role: 'bot',
  lead: null as string | null,
  where: placeId,
  channel_id: placeId,
  ready: !paused,
  paused,
  model: model ?? null,
  mode: routing?.preset ?? null,
  owes_report: false,
  routines: [] as const,
})

const toActivityDecision = ({ placeId, messageId, at, why, model, emoji, error, bots }: BotDecision) => ({
  channel_id: placeId,
  where: placeId,
  message_id: messageId,
  at: Date.parse(at),
  why,
  model,
  ...(emoji && { emoji }),
  ...(error && { error }),
  bots: bots.map(({ botId: key, name, quiet, react, say, annoyance, outcome }) => ({
    key,
    name,
    quiet,
    react,
    say,
    annoyance,
    outcome,
  })),
})
