import { bot as contract } from '#modules/bot/contract.ts'
import type { Bot } from '#modules/bot/data.ts'
import { botDecisions } from '../places/bots.ts'
import type { Change } from '../server/change.ts'

/** Older ones are of no use. */
const KEPT = 50

/** Keeps which bots of a place took a message for theirs. */
export function noteDecision(
  { store, now, newId, publish }: Change,
  placeId: string,
  messageId: string,
  here: readonly Bot[],
  wanted: readonly Bot[],
) {
  const scores = here.slice(0, KEPT).map(bot => {
    const say = wanted.includes(bot) ? 1 : 0
    const outcome = say ? ('say' as const) : ('quiet' as const)
    return { botId: bot.id, name: bot.name, quiet: 1 - say, react: 0, say, annoyance: 0, outcome }
  })
  const [{ id: botId } = { id: '' }] = [...wanted, ...here]
  const decision = {
    id: newId(),
    botId,
    placeId,
    messageId,
    at: now,
    why: 'message' as const,
    model: 'none',
    bots: scores,
  }
  const table = botDecisions(store, placeId)
  const [oldest] = table.entries()
  if (oldest && table.size >= KEPT) table.remove(oldest[0])
  table.put(decision.id, decision)
  publish(contract, 'decisionRecorded', decision)
}
