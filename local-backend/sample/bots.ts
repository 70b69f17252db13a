import { bot } from '#modules/bot/contract.ts'
import type { Sample } from './parts.ts'

export function fillBots({ call, serverId, projectId, idOf, hoursAgo }: Sample) {
  const scout = call(
    idOf('mara'),
    bot,
    'create',
    {
      name: 'Scout',
      job: 'Answers questions about our releases, and says when something in the plan doesn’t fit together',
      personality: 'Short, friendly, never guesses',
      placeId: `server:${serverId}`,
    },
    hoursAgo(500),
  )
  call(idOf('mara'), bot, 'join', { id: scout.id, placeId: projectId }, hoursAgo(400))
  const gull = {
    name: 'Gull',
    job: 'Reads what people write to support, and sorts it by what they need',
    placeId: `server:${serverId}`,
  }
  const { id } = call(idOf('lucia'), bot, 'create', gull, hoursAgo(300))
  call(idOf('lucia'), bot, 'pause', { id, paused: true }, hoursAgo(20))
}
