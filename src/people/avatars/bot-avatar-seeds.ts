import { createListeners } from '#src/lib/listeners.ts'

const seeds = new Map<string, string>()
const changes = createListeners()

/** What bots' faces are drawn from, where somebody chose a face: by the bot's id. */
export const botAvatarSeeds = {
  get: (botId: string): string | undefined => seeds.get(botId),
  set: (botId: string, seed: string): void => setBotAvatarSeeds([[botId, seed]]),
  subscribe: changes.add,
}

/** Takes over the faces of a whole list, and tells of it once. */
export function setBotAvatarSeeds(pairs: Iterable<readonly [botId: string, seed: string]>): void {
  let hasChanged = false
  for (const [botId, seed] of pairs) {
    if (seeds.get(botId) === seed) continue
    seeds.set(botId, seed)
    hasChanged = true
  }
  if (hasChanged) changes.tell()
}
